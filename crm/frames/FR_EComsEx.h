#pragma once

#include "platform/forms/Form.h"

class TShlEComsTaskPersist;

/// What belongs to the event in a card besides its own fields: documents, the events under it and those it has to do
/// with, its budget, what the company's web pages say of it. All cards turn to the part looked at last. Links and
/// budget are saved with the event, the rest at once.
struct TFREComsEx : TFormElement
{
    /// The owner keeps what is read for it, and has to live as long as the form. Save is how the card saves.
    TFREComsEx(TShlEComsTaskPersist &event, QObject *owner, const std::function<bool()> &save);

    /// To turn to.
    QWidget *Documents;
};
