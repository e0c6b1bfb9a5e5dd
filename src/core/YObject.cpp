#include "core/YObject.h"
