#include "D_TreeDict.h"

TModule<TDTreeDict> DTreeDict;
