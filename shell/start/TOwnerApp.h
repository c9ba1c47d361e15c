#pragma once

#include <QString>

/// The company that runs the program, as printouts, mails and new records name it.
class TOwnerApp
{
public:
    QString Name, AddressInfo, Street, PostalCode, City, NIP, REGON, Phone, Fax, Mail;
    // Several lines
    QString Contact, Invitation, Accounts;
    QString Bank; // key of a bank's definition

    // This workstation's branch
    QString Place; // where documents are issued
    QString Branch, BranchAddress;
    int BranchNo = 0;

    /// From the company's settings. Data that an older program kept elsewhere and differently are pointed out, once.
    void Load();
    QString GetNIPDigits() const { return QString(NIP).remove(u'-'); }

private:
    void CompareWithOlderData();

    bool FCompared = false;
};

extern TOwnerApp OwnerApp;
