export { default } from "./voucherpaymentsearchoptions";
