// What nearly every file of a feature includes. Whatever stands here costs a rebuild of all of them when it changes.
#include "base/pch.h"
#include "session/recordlists.h"
