#include "ui/View.h"
