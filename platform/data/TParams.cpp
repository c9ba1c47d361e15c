#include "TParams.h"

#include "TSqlScanner.h"

TParams TParams::Parsed(const QString &sql, const TParams &known)
{
    TParams result;
    TSqlScanner scanner(sql);
    for (TSqlToken token = scanner.Next(); token.Kind != TSqlToken::End; token = scanner.Next()) {
        if (token.Kind != TSqlToken::Param)
            continue;
        const QString name = token.Text.mid(1).toString();
        if (result.Find(name))
            continue;
        const TParam *old = known.Find(name);
        result.FParams += old ? *old : TParam{name, {}, ftUnknown};
    }
    return result;
}

const TParam *TParams::Find(const QString &name) const
{
    const auto found = std::find_if(FParams.begin(), FParams.end(), [&](const TParam &param) {
        return param.Name.compare(name, Qt::CaseInsensitive) == 0;
    });
    return found == FParams.end() ? nullptr : &*found;
}

TParam *TParams::Find(const QString &name)
{
    FParams.detach();
    return const_cast<TParam *>(std::as_const(*this).Find(name));
}

void TParams::Set(const QString &name, const QVariant &value)
{
    if (TParam *param = Find(name))
        param->Value = value;
    else
        FParams += TParam{name, value, ftUnknown};
}
