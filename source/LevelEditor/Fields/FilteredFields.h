/*
 * Joins the list of generic data fields with the engine's filter for list views, and adds the
 * utility component for such a list; the two classes add only their type descriptions.
 */
#pragma once

#include "Engine/UI/Desktop/FilteredListView.h"
#include "LevelEditor/Fields/ListViewGenericData.h"

namespace LevelEditor {

// Fields with a search box, which looks at their labels.
class ListViewGenericDataWithFilter final
    : public Norvex::ListViewWithFilter<ListViewGenericData, Norvex::ListViewGenericDataFilterHelper> {
public:
    static void Describe(TypeDescription<ListViewGenericDataWithFilter> type);
};

class FilteredListViewGenericDataUtil final : public Norvex::FilteredListViewUtil<ListViewGenericDataWithFilter> {
public:
    static void Describe(TypeDescription<FilteredListViewGenericDataUtil> type);
};

}
