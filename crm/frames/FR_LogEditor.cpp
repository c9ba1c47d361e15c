#include "FR_LogEditor.h"

#include "crm/events/C_ECommision.h"

TFRLogEditor::TFRLogEditor(TShlEComsTaskPersist &event, const QString &title) : TFormElement(feGroup, {}, title)
{
    TFormElement comment = Field({}).Lines(3).Wide();
    comment.P.Get = [&event] { return event.PendingComment(); };
    comment.P.Set = [&event](const QVariant &text) {
        event.SetPendingComment(text.toString(), event.PendingCommentFlags());
    };

    const auto box = [&event](TLogFlag flag, const QString &caption) {
        TFormElement field = Field({}, caption).As(ekCheck);
        field.P.Get = [&event, flag] { return event.PendingCommentFlags().testFlag(flag); };
        field.P.Set = [&event, flag](const QVariant &on) {
            event.SetPendingComment(event.PendingComment(), event.PendingCommentFlags().setFlag(flag, on.toBool()));
        };
        return field;
    };
    Children = {comment, Row{box(lfPublic, "Publiczna zmiana log-u"), box(lfUrgent, "Komentarz \"istotny\""),
                             box(lfPrivate, "Prywatny")}};
}
