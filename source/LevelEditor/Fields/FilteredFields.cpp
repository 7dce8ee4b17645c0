/*
 * Registers the filtered field list and its helper component with the type description system,
 * naming the base of each and the members it exposes.
 */
#include "LevelEditor/Fields/FilteredFields.h"

#include "Foundation/Describe.h"

namespace LevelEditor {

void ListViewGenericDataWithFilter::Describe(TypeDescription<ListViewGenericDataWithFilter> type) {
    type.Base<ListViewGenericData>().Fields<&ListViewGenericDataWithFilter::filterInputField>();
}
DESCRIBED_TYPE(ListViewGenericDataWithFilter, "LevelEditor.ListViewGenericDataWithFilter")

void FilteredListViewGenericDataUtil::Describe(TypeDescription<FilteredListViewGenericDataUtil> type) {
    // baseListView is described as filteredListView, so renaming the member must leave that name
    // alone.
    type.Base<Component>()
        .Field<&FilteredListViewGenericDataUtil::baseListView>("filteredListView")
        .Fields<&FilteredListViewGenericDataUtil::restoreCachedSelection>();
}
DESCRIBED_TYPE(FilteredListViewGenericDataUtil, "LevelEditor.FilteredListViewGenericDataUtil")

}
