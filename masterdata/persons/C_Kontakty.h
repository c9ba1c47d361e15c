#pragma once

#include "masterdata/contacts/C_DetalPim.h"
#include "masterdata/contacts/C_PimAdr.h"

using TShellKontakty = TShellDetalPim;
using TShellEKontakty = TShellEPimExt;
