#pragma once

#include <QByteArray>

struct TStatement;

/// The common sheet with the bands of a statement's tables in it; empty for a template that has no place for them. A
/// needle printer gets letters of one width and no shading.
QByteArray LayOutStatement(const QByteArray &sheet, const TStatement &statement, bool forNeedles);
