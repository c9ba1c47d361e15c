#pragma once

// The exchange with the program that runs a company's silos. Its library "silosy" lies beside ours or where the system
// looks for libraries, and speaks XML data packets:
//
//     extern "C" void ImportToSilosy(const char *packet);      // UTF-8
//     extern "C" void ExportFromSilosy(const char16_t **packet); // the text stays the library's

/// The user ticks among the ordered goods that have an external symbol and were not handed over yet.
void ExportOrderedGoodsToSilo();
/// Shows what the library has to tell.
void ImportFromSilo();
