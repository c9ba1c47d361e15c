#pragma once

#include "platform/forms/Form.h"

class TEcrm_usr_linksShell;

/// The user's own reminder of the event in a card. It is a part of his link to the event, and saved with it.
struct TFRAlert : TFormElement
{
    explicit TFRAlert(TEcrm_usr_linksShell &persons);
};
