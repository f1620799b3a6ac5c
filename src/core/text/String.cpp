#include "core/text/String.h"
