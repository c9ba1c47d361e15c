#include <QPlainTextEdit>

#include "C_XpertisImport.h"
#include "D_Xpertis.h"
#include "platform/data/EError.h"
#include "platform/forms/TFormDialog.h"

namespace {

/// One button, and a log of what it has done.
class TFXpertis : public TFormDialog
{
public:
    TFXpertis() : TFormDialog("Import godzin pracy Xpertis"), ErrorLogMemo(new QPlainTextEdit)
    {
        setObjectName("FXpertis");
        const int line = fontMetrics().height();
        ErrorLogMemo->setReadOnly(true);
        ErrorLogMemo->setPlaceholderText("Tu będzie przebieg importu.");
        ErrorLogMemo->setMinimumSize(line * 32, line * 20);
        SetForm(Form{Control(ErrorLogMemo)});
        AddSideButton(
            "&Uruchom import godzin pracy z Xpertis", [this] { Import(); }, "document-import");
        AddButton("Wyjdź", mrOk);
    }

private:
    void Import()
    {
        ErrorLogMemo->clear();
        const auto log = [this](const QString &text) {
            ErrorLogMemo->appendPlainText(text);
            ErrorLogMemo->repaint(); // a save lets no other events through
        };
        try {
            ImportXpertisRegistrations(log);
        } catch (const EError &error) {
            if (!dynamic_cast<const EAbort *>(&error))
                log("Processing error");
            log("Import przerwano. Pozostały dane z poprzedniego importu.");
            throw;
        }
        const QStringList unplaced = UnplacedRegistrations();
        if (!unplaced.isEmpty())
            log(QString("Rejestracje, których nie ma przy żadnej karcie: %1\n").arg(unplaced.size()) +
                unplaced.join(u'\n'));
        log("END");
    }

    QPlainTextEdit *const ErrorLogMemo;
};

} // namespace

void ShowXpertisImport()
{
    TFXpertis().exec();
}
