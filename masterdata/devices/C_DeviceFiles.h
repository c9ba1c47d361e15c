#pragma once

#include <QStringList>

#include <functional>
#include <optional>

// Devices that are reached by their makers' programs, with files in between. Whoever waits is asked again and again
// whether he still wants to: "stopped" lets the user click, and answers true when he has had enough.

/// Runs a program in its own folder until it ends, with these arguments as they are. Its exit code; none when the user
/// gave up, which ends it. One that cannot be started, or that breaks off, raises.
std::optional<int> RunDeviceProgram(const QString &program, const QStringList &arguments,
                                    const std::function<bool()> &stopped);

/// Waits until another program has written a file and is done with it. False when the user gave up.
bool WaitForDeviceFile(const QString &fileName, const std::function<bool()> &stopped);

/// The file's lines, in code page 1250. Raises when it cannot be read, or breaks off within a line.
QStringList ReadDeviceFile(const QString &fileName);
/// Each line ends with CR LF. The file is there when it is whole, or not at all: then it raises.
void WriteDeviceFile(const QString &fileName, const QStringList &lines);

/// Reads each line that is not empty. Those that raise are told together, with their numbers, and nothing is taken.
void ReadDeviceLines(const QStringList &lines, const std::function<void(const QString &line, int number)> &read);
