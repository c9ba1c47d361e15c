#pragma once

#include <QString>

/// The user picks a numbered piece of the goods that lies in the warehouse, or one of their substitutes. Begins at
/// "instance"; true when he chose, with the piece and its goods. Then he has read what is still open about that piece.
bool ChooseInstance(const QString &goods, const QString &contractor, int warehouse, QString &instance,
                    QString &itsGoods);
