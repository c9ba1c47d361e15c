#pragma once

#include "platform/forms/Form.h"

class TShlEComsTaskPersist;

/// Status, priority, progress and type of the event in a card, and how many others stand under it.
struct TFRState : TFormElement
{
    explicit TFRState(TShlEComsTaskPersist &event);
};
