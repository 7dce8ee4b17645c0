#pragma once

#include "LevelEditor/Board/BaseConfigInspectorController.h"
#include "LevelEditor/Board/Mechanics/ConfigFields.h"
#include "LevelEditor/Inspectors/GenericEnumerableDataInspectorController.h"

namespace LevelEditor {

// Shows records in a list for editing, and reads the edited records back. The list works on copies.
namespace ListedRecords {

using List = GenericEnumerableDataInspectorController;
using Element = List::Element;
using Items = std::vector<List::Item>;

template <typename T>
Element ElementOf(T record) {
    return std::make_shared<T>(std::move(record));
}
template <typename T>
T &RecordIn(const Element &element) {
    return *std::any_cast<const std::shared_ptr<T> &>(element);
}
template <typename T>
void Show(List &list, const std::vector<T> &records) {
    std::vector<Element> elements;
    for (const T &record : records)
        elements.push_back(ElementOf(record));
    list.Initialize(std::move(elements), true);
}
template <typename T>
std::vector<T> In(const List &list) {
    std::vector<T> records;
    for (const List::Item &item : *list.MainDataSource())
        records.push_back(RecordIn<T>(item->data));
    return records;
}
// Has the owner fill in the fields of the selected record by `show`, and take over what has been changed in them by
// `takeOver`.
template <typename Owner, typename Show, typename T>
void Edit(List &list, Owner &owner, Show show, void (Owner::*takeOver)(T &record, const ListViewGenericData &fields)) {
    list.InitializeItemListViewDelegate = [&owner, show](const Element &element, ListViewGenericData &fields) {
        (owner.*show)(RecordIn<T>(element), fields);
    };
    list.ItemDataChanged = [&owner, takeOver](const Element &element, ListViewGenericData &fields, int index) {
        if (index >= 0)
            (owner.*takeOver)(RecordIn<T>(element), fields);
    };
}

}

// The base of inspectors for configurations that are one list of records. mainListView shows the list, and the fields
// of the selected record. In OnCreated, subclasses call ListedRecords::Edit, and set the delegates that describe the
// records.
template <typename TConfig, auto records>
class RecordListInspectorController
    : public BaseConfigInspectorController<TConfig, GenericEnumerableDataInspectorController> {
protected:
    using Base = BaseConfigInspectorController<TConfig, GenericEnumerableDataInspectorController>;
    using List = ListedRecords::List;
    using Element = ListedRecords::Element;
    using Items = ListedRecords::Items;
    using Record = typename std::remove_cvref_t<decltype(std::declval<TConfig &>().*records)>::value_type;

    static Element ElementOf(Record record) { return ListedRecords::ElementOf(std::move(record)); }
    static Record &RecordIn(const Element &element) { return ListedRecords::RecordIn<Record>(element); }

    void OnCreated() override {
        this->mainListView->SyncEnumerableDataSourceToModelDelegate = [this](const Items &items) {
            SyncListDataSourceToModel(items);
        };
    }
    // Lets deleted records leave an empty one, as blocks refer to the records by index.
    void KeepPlaces() {
        this->mainListView->EmptyItemDelegate = [] { return ElementOf(Record()); };
    }
    // Undoing an "Add" leaves an empty record instead of removing the record, as a block may already refer to its
    // index.
    void RestoreState(const AbstractInspectorController::Snapshot &state) override {
        auto former = CopyOf(dynamic_cast<const TConfig &>(*state));
        const size_t count = ((*this->assetCopy).*records).size();
        if (this->mainListView->EmptyItemDelegate && ((*former).*records).size() < count)
            ((*former).*records).resize(count);
        Base::RestoreState(AbstractInspectorController::Snapshot(former.release(), EndAndDelete()));
    }
    void SetDataSource() override {
        const bool before = std::exchange(this->DisableDirtying, true);
        ListedRecords::Show(*this->mainListView, (*this->assetCopy).*records);
        this->DisableDirtying = before;
    }
    void SyncDataSourceToModel() override {
        (*this->assetCopy).*records = ListedRecords::In<Record>(*this->mainListView);
    }
    // Stores the change when records were added, removed or moved.
    void SyncListDataSourceToModel(const Items &) {
        if (!this->DisableDirtying)
            this->OnDataChanged();
    }
};

}
