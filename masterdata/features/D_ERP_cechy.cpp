#include "D_ERP_cechy.h"

TModule<TDERP_cechy> DERP_cechy;
