#pragma once

#include "platform/forms/Form.h"

class TShlEComsTaskPersist;

/// The letter that an event carries, who is to get it, and what was sent to whom.
struct TFRKorespondencja_CRM : TFormElement
{
    explicit TFRKorespondencja_CRM(TShlEComsTaskPersist &event);
};
