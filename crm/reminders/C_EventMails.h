#pragma once

#include "framework/reports/IApplicationMailSender.h"

// Letters about events, and calls to those who have to do with them.

/// Who a letter is for. To a colleague it tells all that isn't private; others may be customers.
enum TMailReader { mrColleague, mrAnybody };
/// The event as HTML: who the client is, what it is about, its comments and time sheets.
QString BuildCommisionMailBody(const QString &event, TMailReader reader);
/// The letter that an event holds (www_tag_text): people keep it as HTML, as RTF or as plain text.
QString LetterAsHtml(const QString &letter);
/// The topic in quotation marks, behind the prefix.
QString BuildCommisionMailSubject(const QString &topic, const QString &prefix = {});

/// Has the user choose among the event's people and look at the letter. False when he gave up, or may not see it.
bool SendCommisionMail(const QString &event);
/// A letter for the caller to send; each that goes is noted under the event. Its documents lie in a folder until the
/// next one is prepared.
TMail PrepareCommisionMail(const QString &event, const QString &prefix, bool usePublicText, bool attachDocuments);

struct TEventContact
{
    QString OsobaGUID, KontrGUID, Name, Address;
    int Medium; // TMedium
};
/// By telephone or e-mail. Nothing when there is none, or the user gave up.
std::optional<TEventContact> ChooseEventContact(const QString &event);
/// Shows or dials the number chosen, or opens a new message.
bool CallEventContact(const QString &event);
