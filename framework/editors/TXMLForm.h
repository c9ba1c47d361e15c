#pragma once

#include <QDomDocument>

#include "framework/data/TFieldDefsCollection.h"
#include "framework/filters/TEditVariants.h"

class TClientDataSet;
class TXMLForm;

/// A field of an XML form: its kind, its values and where they come from.
class TRepFieldPropsItem
{
    Q_GADGET
    Q_PROPERTY(QString FieldName MEMBER FieldName)
    Q_PROPERTY(TAlignment Alignment MEMBER Alignment)
    Q_PROPERTY(QString DisplayLabel MEMBER DisplayLabel)
    Q_PROPERTY(QString DisplayFormat MEMBER DisplayFormat)
    Q_PROPERTY(QString EditFormat MEMBER EditFormat)
    Q_PROPERTY(int DisplayWidth MEMBER DisplayWidth)
    Q_PROPERTY(int Size MEMBER Size)
    Q_PROPERTY(bool ReadOnly MEMBER ReadOnly)
    Q_PROPERTY(bool Visible MEMBER Visible)
    Q_PROPERTY(int Tag MEMBER Tag)
    Q_PROPERTY(bool Required MEMBER Required)
    Q_PROPERTY(TFieldType DataType MEMBER DataType)
    Q_PROPERTY(TEditVarItem::TEditDataType EditDataType MEMBER EditDataType)
    Q_PROPERTY(QString LookUpField MEMBER LookUpField)
    Q_PROPERTY(QString LookUpSource MEMBER LookUpSource)
    Q_PROPERTY(QString LookUpDisplay MEMBER LookUpDisplay)
    Q_PROPERTY(QString ListValues MEMBER ListValues)
    Q_PROPERTY(QString ListItems MEMBER ListItems)
    Q_PROPERTY(QString DefaultValue MEMBER DefaultValue)
public:
    QString FieldName, DisplayLabel, DisplayFormat, EditFormat;
    TAlignment Alignment = taLeftJustify;
    int DisplayWidth = 0, Size = 20, Tag = 0;
    bool ReadOnly = false, Visible = true, Required = false;
    TFieldType DataType = ftString;
    TEditVarItem::TEditDataType EditDataType = edtSimpleEdit;
    QString LookUpField, LookUpSource, LookUpDisplay; // the source's name; who holds the form knows it
    QString ListValues, ListItems;                    // with ";" between, the n-th value belongs to the n-th text
    QString DefaultValue;

    QString Label() const { return DisplayLabel.isEmpty() ? FieldName : DisplayLabel; }
    TChoices Choices() const;

    TDataSet *LookUpDataSet = nullptr; // not owned
};

/// Where a field is edited.
class TEditFieldItem
{
    Q_GADGET
    Q_PROPERTY(QString FieldName MEMBER FieldName)
    Q_PROPERTY(QString DisplayLabel MEMBER DisplayLabel)
    Q_PROPERTY(int Left MEMBER Left)
    Q_PROPERTY(int Top MEMBER Top)
    Q_PROPERTY(int Height MEMBER Height)
    Q_PROPERTY(bool ReadOnly MEMBER ReadOnly)
    Q_PROPERTY(TEditVarItem::TEditDataType EditDataType MEMBER EditDataType)
public:
    QString FieldName, DisplayLabel;
    // Only tell the order, and which fields share a row.
    int Left = 16, Top = 24, Height = 0;
    bool ReadOnly = false;
    TEditVarItem::TEditDataType EditDataType = edtSimpleEdit;
};

/// A part of a form with a title, and parts of its own.
struct TSectionItem
{
    QString Number, Title;
    std::vector<TEditFieldItem> Fields;
    std::vector<TSectionItem> SubSections;

    QString Caption() const;
};

/// The window that an XML form belongs to.
class IXMLFormProvider
{
public:
    virtual ~IXMLFormProvider() = default;
    /// Gives a record the values that only the window knows. Proposals are for new ones: what somebody has emptied
    /// there stays empty.
    virtual void InitRecord(TDataSet &record, bool isNew) = 0;
    /// The rows behind a field's LookUpSource, in its LookUpDataSet.
    virtual void ProvideLookup(TRepFieldPropsItem &field) = 0;
};

/// A document that a company has described in XML: its fields, their arrangement in sections, and the values filled in.
///
///     TXMLForm form;
///     form.LoadFromFile("Forms_KUWH.xml");
///     form.SetDataPacket(document["dokument"]->AsString());
///     EditXMLForm(form, [&] { Save(form.GetDataPacket()); });
class TXMLForm
{
public:
    QString Title = QStringLiteral("Formularz");
    QString Grupa = QStringLiteral("UNKNOWN");
    QString FormId = QStringLiteral("FORMULARZ");
    /// The values stand inside the text of the form, or apart from it.
    bool StoreDataPacket = true;
    std::vector<TRepFieldPropsItem> Fields;
    std::vector<TSectionItem> Sections;
    IXMLFormProvider *Provider = nullptr;

    /// From the folders of reports; a missing file changes nothing.
    void LoadFromFile(const QString &name, bool keepData = false);
    /// A damaged text raises an error and changes nothing.
    void LoadFromText(const QString &text, bool keepData = false);
    /// The whole document, as a business record keeps it.
    QString Text() const { return FDocument.toString(); }

    /// The values as a dataset's XML packet.
    QString GetDataPacket() const;
    void SetDataPacket(const QString &packet);

    TRepFieldPropsItem *FindField(const QString &name);

    // To and from a dataset with the form's fields
    void BuildDataSetFields(TClientDataSet &values) const;
    void LoadIntoDataSet(TClientDataSet &values) const;
    void SaveFromDataSet(TClientDataSet &values);
    // To and from rows of xml_form_values, one for each field
    void ExportValues(TDataSet &rows) const;
    void ImportValues(TDataSet &rows);

    /// What was filled in otherwise in another version, a line for each field: "Kredyt: 1000 -> 2000".
    QStringList Differences(const TXMLForm &other) const;

    void PrepareLookups();
    /// A form without a record gets one, with its default values and those of its window.
    void InitRecords(TClientDataSet &values) const;

private:
    QDomDocument FDocument;
    QString FDetachedPacket;
};
