#pragma once

/// Leads the user to one of his templates of events, or makes one from an event, and has him change it.
void ShowTemplates();
