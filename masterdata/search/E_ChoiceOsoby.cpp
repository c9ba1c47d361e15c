#include "FR_ChoiceOsoby.h"
#include "FR_HR_Choice.h"
#include "FR_OsobyChoice.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/forms/TParentAppForm.h"
#include "masterdata/persons/C_ChoiceOsoby.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TFormView.h"

/// Shows the frame with the focus in its list; true after OK.
static bool ExecutePersonDialog(const QString &name, const QString &caption, QWidget *frame,
                                const std::function<void()> &accepted)
{
    TEOkCancelDlg dialog(caption, Form{Control(frame)});
    dialog.View()->EnterMovesOn = false; // who has chosen a firm there looks for its people next
    dialog.setObjectName(name);
    TParentAppForm::OfferEverywhere(dialog); // somebody calls
    for (const TFROsobyChoice *const persons : frame->findChildren<TFROsobyChoice *>())
        QObject::connect(persons, &TFROsobyChoice::Changed, &dialog,
                         [&dialog] { dialog.setProperty(Signs::Typed, true); }); // whoever closes it is asked
    QTimer::singleShot(0, frame, [frame] { frame->setFocus(); });
    if (!dialog.Execute())
        return false;
    accepted();
    return true;
}

bool ChoosePersons(TChoiceOsoby &choice)
{
    auto *const frame = new TFRChoiceOsoby(choice);
    const QString title = choice.Title.isEmpty() ? QString() : QString(" - \"%1\"").arg(choice.Title);
    return ExecutePersonDialog("TEChoiceOsoby", "Wybierz osoby..." + title, frame, [frame] { frame->StoreChoice(); });
}

bool SearchPerson(QString &key, const QString &caption)
{
    static QString lastWhose = TShell_Search_HR::Everybody;
    auto *const frame = new TFRHR_Choice(lastWhose);
    frame->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    frame->ShowPerson(key);
    return ExecutePersonDialog("TESearchOsoby", caption, frame, [&] {
        lastWhose = frame->List().GetFilterText();
        key = frame->List().KeyValueAsString();
    });
}
