// Reads functions from one or several numbers to a colour's components.
#pragma once

#include "formats/pdf/PdfAccess.h"
#include "formats/pdf/PdfBudget.h"
#include "formats/postscript/ShadingFunction.h"

namespace pdf {

// Takes one function, or an array with one for each component. Empty: it is none. The budget must outlast it.
ShadingFunction ReadFunction(const Object& function, Budget& budget);
// For several numbers, as for mixed inks. Empty: it is none, or of another kind.
ColorFunction ReadColorFunction(const Object& function, Budget& budget);
Interval ReadInterval(const Object& array, Interval otherwise = {});

}  // namespace pdf
