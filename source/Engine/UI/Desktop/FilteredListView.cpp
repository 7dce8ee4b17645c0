/*
 * Registers the searchable icon list and its helper under the names by which templates refer to
 * them.
 */
#include "Engine/UI/Desktop/FilteredListView.h"

#include "Foundation/Describe.h"

namespace Norvex {

void ListViewIconsWithFilter::Describe(TypeDescription<ListViewIconsWithFilter> type) {
    // The field is inherited from ListViewWithFilter, which has no description of its own, so it
    // is listed here.
    type.Base<ListViewIcons>().Fields<&ListViewIconsWithFilter::filterInputField>();
}
DESCRIBED_TYPE(ListViewIconsWithFilter, "Norvex.ListViewIconsWithFilter")

void FilteredListViewHelper::Describe(TypeDescription<FilteredListViewHelper> type) {
    type.Base<Component>()
        .Field<&FilteredListViewHelper::baseListView>("filteredListView")
        .Fields<&FilteredListViewHelper::restoreCachedSelection>();
}
DESCRIBED_TYPE(FilteredListViewHelper, "Norvex.FilteredListViewHelper")

}
