#pragma once

#include "framework/data/TArrayIN.h"
#include "platform/data/TField.h"

/// A value that a wizard asks for; or a page, or a section of one, that values stand on.
class TEditVarItem : public TVarItem
{
    Q_GADGET
    Q_PROPERTY(TVarEditItemType VarEditItemType MEMBER VarEditItemType)
    Q_PROPERTY(QString VarId READ VarId WRITE SetVarId)
    Q_PROPERTY(QString PageName READ PageName WRITE SetPageName)
    Q_PROPERTY(QString SectionName READ SectionName WRITE SetSectionName)
    Q_PROPERTY(int Position MEMBER Position)
    Q_PROPERTY(bool Visible MEMBER Visible)
    Q_PROPERTY(TVarEditItemPageType VarPageType MEMBER VarPageType)
    Q_PROPERTY(TEditDataType EditDataType MEMBER EditDataType)
public:
    enum TVarEditItemType { eitPage, eitSection, eitValue };
    Q_ENUM(TVarEditItemType)
    /// A page shows its values below each other by section, or as a form.
    enum TVarEditItemPageType { eipPageInspector, eipPageCustom };
    Q_ENUM(TVarEditItemPageType)
    enum TEditDataType {
        edtDBText,
        edtSimpleEdit,
        edtMemo,
        edtMemoRTF,
        edtList,
        edtListValues,
        edtCombo,
        edtComboValues,
        edtLookUp,
        edtDatePicker,
        edtDatePickerAndTime,
        edtCheckList,
        edtRadioPanel,
        edtCheckBox,
        edtLabel,
        etShape
    };
    Q_ENUM(TEditDataType)

    TVarEditItemType VarEditItemType = eitValue;
    int Position = 0;
    bool Visible = true;
    TVarEditItemPageType VarPageType = eipPageInspector;
    TEditDataType EditDataType = edtSimpleEdit;

    /// The label, as long as no other name is given.
    QString VarId() const { return FId.isEmpty() ? VarLabel : FId; }
    void SetVarId(const QString &id) { FId = id; }
    // Where it stands; a page and a section are their own.
    QString PageName() const { return VarEditItemType == eitPage ? VarId() : FPage; }
    void SetPageName(const QString &name) { (VarEditItemType == eitPage ? FId : FPage) = name; }
    QString SectionName() const { return VarEditItemType == eitSection ? VarId() : FSection; }
    void SetSectionName(const QString &name) { (VarEditItemType == eitSection ? FId : FSection) = name; }

    /// The field that can hold the value.
    TFieldType FieldType() const;

private:
    QString FId, FPage, FSection;
};

using enum TEditVarItem::TVarEditItemType;
using enum TEditVarItem::TVarEditItemPageType;
using enum TEditVarItem::TEditDataType;

/// The values a wizard asks for, page by page.
class TEditVariants : public TCollectionOf<TEditVarItem>
{
public:
    /// The value of that name, of several the last; null without any.
    TEditVarItem *FindValue(const QString &id, const QString &page) const;
};
