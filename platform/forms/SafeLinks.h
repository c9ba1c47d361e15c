#pragma once

class QUrl;

/// Whether the desktop may be asked to open what somebody else has typed or stored: pages and documents, never
/// programs, whatever they are called.
bool IsPageOrDocument(const QUrl &url);

inline constexpr char ProgramsAreNotRun[] = "Programów nie uruchamia się stąd.";
