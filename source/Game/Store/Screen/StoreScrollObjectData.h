#pragma once

#include "Game/Store/IStoreLayoutProvider.h"
#include "Game/UI/Lists/ScrollObject.h"

#include "Foundation/Signal.h"
#include "Foundation/Time.h"

// The items of the store's list.
namespace Tarrowby {

struct StoreScrollObjectData final : ScrollObjectData {
    StoreScrollObjectData(ScrollObjectTypeEnum type, StoreProductLayoutPtr layout, const DateTime &accessed,
                          bool isExpanded)
        : ScrollObjectData(type), StoreProductLayout(std::move(layout)), AccessDateTime(accessed),
          MoreButtonClicked(isExpanded) {}

    const StoreProductLayoutPtr StoreProductLayout;
    // When the store was opened, in local time.
    const DateTime AccessDateTime;
    // Whether the whole list was shown when this item was made.
    const bool MoreButtonClicked;
};

struct SimpleScrollObjectData final : ScrollObjectData {
    using ScrollObjectData::ScrollObjectData;
};

struct MoreButtonScrollObjectData final : ScrollObjectData {
    MoreButtonScrollObjectData(ScrollObjectTypeEnum type, Action onClick)
        : ScrollObjectData(type), OnMoreButtonClickAction(std::move(onClick)) {}

    const Action OnMoreButtonClickAction;
};

}
