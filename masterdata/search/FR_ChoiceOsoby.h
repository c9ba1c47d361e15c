#pragma once

#include <QWidget>

class TChoiceOsoby;
class TFRHR_Choice;
class TFROsobyChoice;
struct TOsobaPoziomItem;

/// The list of persons beside a drawer for each visible level of a choice: what ChoosePersons shows, for any window.
class TFRChoiceOsoby : public QWidget
{
    Q_OBJECT
public:
    /// The choice must outlive it.
    explicit TFRChoiceOsoby(TChoiceOsoby &choice);

    /// Writes the drawers into the choice. Levels that are not shown keep their keys.
    void StoreChoice();

private:
    struct TDrawer
    {
        TOsobaPoziomItem *Level;
        TFROsobyChoice *Frame;
    };

    void AddTo(int drawer);

    TFRHR_Choice *const FSearch;
    QList<TDrawer> FDrawers;
    QString FByEnter; // who has come into the first drawer so
};
