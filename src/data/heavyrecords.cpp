#include "data/heavyrecords.h"

RECORD_FUNCTIONS(template, Item)
RECORD_FUNCTIONS(template, Client)
