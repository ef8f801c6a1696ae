// Functions that the reader of PDFs needs and the oldest browsers lack.
import "core-js/stable/array/at";
import "core-js/stable/array/find-last";
import "core-js/stable/structured-clone";
import "core-js/stable/typed-array/at";
