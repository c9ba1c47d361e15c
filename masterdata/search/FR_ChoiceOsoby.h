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

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    struct TDrawer
    {
        TOsobaPoziomItem *Level;
        TFROsobyChoice *Frame;
    };

    void AddTo(int drawer);

    TFRHR_Choice *const FSearch;
    QList<TDrawer> FDrawers;
    int FClicked = 0; // the drawer that Enter puts people into
    QString FByEnter; // who has come there so
};
