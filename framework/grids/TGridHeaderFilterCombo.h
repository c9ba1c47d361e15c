#pragma once

#include <QFrame>

#include "platform/forms/Form.h"

class QListView;
class TSearchText;

/// Drops down over the title of a column with its values, narrowed by typing.
class TGridHeaderFilterCombo : public QFrame
{
public:
    /// The choice follows later; -1 means every value.
    TGridHeaderFilterCombo(QWidget *owner, const TChoices &values, std::function<void(int index)> choose);

    /// Below the place, at least as wide.
    void ShowBelow(const QRect &place);

private:
    void Choose();

    QListView *FValues;
    TSearchText *FText;
    std::function<void(int index)> FChoose;
    int FCharacters = 20; // that the widest text has
};
