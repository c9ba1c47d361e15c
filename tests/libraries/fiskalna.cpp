// A fiscal printer that writes down what it is told, into the file FISCAL_LOG. At the word in FISCAL_REFUSES it says
// no, and at that in FISCAL_DIES it breaks off.

#include "printing/fiscal/IDrukFiskalny.h"

#include <cstdlib>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <string>

namespace {

/// Letters that are not ASCII do not matter here.
std::string Text(const char16_t *text)
{
    std::string result;
    for (; *text; ++text)
        result += *text < 128 ? char(*text) : '?';
    return result;
}

bool Is(const char *variable, const std::string &what)
{
    const char *const value = std::getenv(variable);
    return value && what == value;
}

template <class... T>
bool Tell(const std::string &what, const T &...details)
{
    std::ostringstream line;
    line << what;
    ((line << ' ' << details), ...);
    std::ofstream(std::getenv("FISCAL_LOG"), std::ios::app) << line.str() << '\n';
    if (Is("FISCAL_DIES", what))
        throw std::runtime_error("no answer");
    return !Is("FISCAL_REFUSES", what);
}

class TPaperlessPrinter final : public IDrukFiskalny
{
public:
    std::int32_t QueryInterface(const void *, void **) override { return -1; }
    std::uint32_t AddRef() override { return ++FOwners; }
    std::uint32_t Release() override
    {
        const std::uint32_t left = --FOwners;
        if (left == 0)
            delete this;
        return left;
    }
    void SetParity(const char *) override {}
    void SetDataBits(const char *) override {}
    void SetBaudRate(const char *) override {}
    void SetTimeout(std::int32_t) override {}
    void Configure(std::int32_t) override {}
    void SetStopBits(const char *) override {}
    void Reserved9() override {}
    void Reserved10() override {}
    void SetPort(const char16_t *port) override { Tell("port", Text(port)); }
    bool OpenPort() override { return Tell("connect"); }
    void ClosePort() override { Tell("disconnect"); }
    bool OpenReceipt(std::int32_t lines, const char16_t *, std::int32_t, std::int32_t) override
    {
        return Tell("open", lines);
    }
    bool PrintReceiptLine(std::int32_t line, const char16_t *name, double quantity, std::int32_t idnVat, double price,
                          double value) override
    {
        return Tell("line", line, Text(name), quantity, idnVat, price, value);
    }
    bool CloseReceipt(const char16_t *cashier, double, double total, double) override
    {
        return Tell("close", Text(cashier), total);
    }
    void Reserved17() override {}
    void BeforeReceipt() override {}
    void Reserved19() override {}
    void CancelReceipt() override { Tell("cancel"); }
    void Reserved21() override {}
    void EnableReceipt(bool) override {}

private:
    std::uint32_t FOwners = 1;
};

} // namespace

extern "C" __attribute__((visibility("default"))) void CreateIDrukFiskalny(IDrukFiskalny **driver)
{
    *driver = new TPaperlessPrinter;
}
