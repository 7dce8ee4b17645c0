/*
 * Carries what analytics reports about an item that came into view; its getters return the plain
 * fields, so that data sources can read it through the interfaces.
 */
#pragma once

#include "Engine/Analytics/ClickEvents.h"

namespace Norvex {

// A button, badge or panel outside the popups has come into view.
struct AppItemShowedEvent : IAdEvent, ICategoryAndStateProvider, IDataEvent {
    std::string ItemID() const override { return itemID; }
    std::string CategoryID() const override { return categoryID; }
    std::string Category() const override { return category; }
    std::string State() const override { return state; }
    AnalyticsData Data() const override { return data; }
    // Clears category and state too, unlike AppItemClickedEvent.
    void Reset() override { *this = {}; }
    static void Describe(TypeDescription<AppItemShowedEvent> type);

    std::string itemID;
    std::string categoryID;
    std::string category;
    std::string state;
    AnalyticsData data;
};

}
