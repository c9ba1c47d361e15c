#pragma once

#include <functional>

#include "TLetter.h"
#include "platform/data/EError.h"

/// The connection is always enciphered: on port 465 from the start, on any other by STARTTLS.
struct TSmtpServer
{
    QString Host;
    int Port = 25;
    QString User, Password; // no login without a user
};

/// The server got the whole letter and said nothing: sent again, it may arrive twice.
class EUnconfirmedLetter : public EError
{
public:
    using EError::EError;
};

/// Hands a letter to a server that has proved who it is; what goes wrong raises with the reason. While it lasts, goOn
/// is asked many times a second, and false raises EAbort. May run in any thread.
void SendBySmtp(const TSmtpServer &server, const TLetter &letter, const std::function<bool()> &goOn);
