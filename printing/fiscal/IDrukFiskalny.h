#pragma once

#include <cstdint>

/// A fiscal printer, as the libraries of their makers offer it. Such a library exports
///
///     extern "C" void CreateIDrukFiskalny(IDrukFiskalny **driver);
///
/// which fills the place with a new driver. The order of the operations is that of the makers, and never changes; what
/// is called "Reserved" is not used here. Narrow texts are ASCII, wide ones UTF-16.
class IDrukFiskalny
{
public:
    virtual std::int32_t QueryInterface(const void *id, void **object) = 0;
    virtual std::uint32_t AddRef() = 0;
    virtual std::uint32_t Release() = 0;

    virtual void SetParity(const char *parity) = 0;
    virtual void SetDataBits(const char *bits) = 0;
    virtual void SetBaudRate(const char *rate) = 0;
    virtual void SetTimeout(std::int32_t milliseconds) = 0;
    virtual void Configure(std::int32_t zero) = 0;
    virtual void SetStopBits(const char *bits) = 0;
    virtual void Reserved9() = 0;
    virtual void Reserved10() = 0;
    virtual void SetPort(const char16_t *port) = 0;
    virtual bool OpenPort() = 0;
    /// May be called when the port is closed already.
    virtual void ClosePort() = 0;

    virtual bool OpenReceipt(std::int32_t lines, const char16_t *number, std::int32_t zero, std::int32_t zeroToo) = 0;
    /// The rate is the system's own number of it; the driver knows the printer's letter.
    virtual bool PrintReceiptLine(std::int32_t line, const char16_t *name, double quantity, std::int32_t idnVat,
                                  double price, double value) = 0;
    virtual bool CloseReceipt(const char16_t *cashier, double zero, double total, double paid) = 0;
    virtual void Reserved17() = 0;
    virtual void BeforeReceipt() = 0;
    virtual void Reserved19() = 0;
    virtual void CancelReceipt() = 0;
    virtual void Reserved21() = 0;
    virtual void EnableReceipt(bool yes) = 0;

protected:
    ~IDrukFiskalny() = default;
};
