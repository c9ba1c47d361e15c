#pragma once

#include <QString>

// The workstation, as it is written into login records, logs and diagnostics.

QString GetComputerNameStr();
/// The first address that other computers can reach; "nieznany" without a network.
QString GetLocalIPAddress();
/// IP: [192.168.1.7], alias:"BIURO-3"
QString HostInfoText();
/// Address of the first network card, by which settings for this workstation are kept; empty without one.
QString GetFirstMacAddress();
