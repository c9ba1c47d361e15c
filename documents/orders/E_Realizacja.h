#pragma once

class QString;

/// The user says what of an order is realised now, and makes the document for it. True when that was saved.
bool RealizeOrderPositions(const QString &order);
