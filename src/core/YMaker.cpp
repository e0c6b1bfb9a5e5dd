#include "core/YMaker.h"

constinit const YMaker kMaker{"Arvenlab", MAKER_WEB, MAKER_MAIL, MAKER_KEY};
