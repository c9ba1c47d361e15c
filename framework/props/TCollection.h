#pragma once

#include <QMetaObject>

#include <memory>
#include <vector>

/// The items of a TCollectionOf as stored texts see them. A class publishes its collection by
///
///     Q_PROPERTY(TCollection *Filters READ Filters)
class TCollection
{
public:
    virtual ~TCollection() = default;

    virtual int Count() const = 0;
    virtual void Clear() = 0;

    /// The published properties of an item.
    virtual const QMetaObject *ItemClass() const = 0;
    virtual void *ItemAt(int index) const = 0;
    virtual void *AddItem() = 0;
};

Q_DECLARE_METATYPE(TCollection *)

/// Items of one Q_GADGET class, owned and in order. An item keeps its address as long as it is in the collection.
template <class TItem>
class TCollectionOf : public TCollection
{
public:
    TCollectionOf() = default;
    TCollectionOf(const TCollectionOf &other) { *this = other; }
    TCollectionOf &operator=(const TCollectionOf &other)
    {
        if (this == &other)
            return *this;
        FItems.clear();
        for (const auto &item : other.FItems)
            FItems.push_back(std::make_unique<TItem>(*item));
        return *this;
    }

    int Count() const override { return int(FItems.size()); }
    void Clear() override { FItems.clear(); }
    TItem &operator[](int index) const { return *FItems[index]; }
    virtual TItem *Add() { return FItems.emplace_back(std::make_unique<TItem>()).get(); }
    void Delete(int index) { FItems.erase(FItems.begin() + index); }

    /// The items as pointers: for (const auto &item : filters)
    auto begin() const { return FItems.begin(); }
    auto end() const { return FItems.end(); }

    const QMetaObject *ItemClass() const override { return &TItem::staticMetaObject; }
    void *ItemAt(int index) const override { return FItems[index].get(); }
    void *AddItem() override { return Add(); }

protected:
    std::vector<std::unique_ptr<TItem>> FItems;
};
