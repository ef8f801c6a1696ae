// What the reader of PDFs calls and the oldest browsers lack.
import "core-js/stable/array/at";
import "core-js/stable/array/find-last";
import "core-js/stable/structured-clone";
import "core-js/stable/typed-array/at";
