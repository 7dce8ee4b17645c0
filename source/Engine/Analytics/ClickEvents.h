#pragma once

#include "Engine/Analytics/EventFields.h"
#include "Engine/Services/IGameEvent.h"
#include "Hostside/Scene/Component.h"

#include <optional>
#include <string>

// How clicks are reported, and what a button can say about its own.
namespace Norvex {

class IAdEvent : public IGameEvent, public IItemIDEvent, public ICategoryIDEvent {};

// Beside a button: what its clicks are reported as, in place of its object's name.
class IButtonIdOverrider {
public:
    virtual ~IButtonIdOverrider() = default;
    virtual std::optional<std::string> IdOverride() const = 0;
};

class DefaultButtonIdOverrider final : public Component, public IButtonIdOverrider {
public:
    std::optional<std::string> IdOverride() const override { return idOverride; }

    static void Describe(TypeDescription<DefaultButtonIdOverrider> type);

private:
    std::optional<std::string> idOverride;
};

std::string ClickIdentifierOf(const Component &button);

// Beside a button: reports its clicks in place of the screen that it stands on.
class IAppItemClickDispatchOverrider {
public:
    virtual ~IAppItemClickDispatchOverrider() = default;
    virtual void DispatchCustomItemClickEvent() = 0;
};

// A button, badge or panel outside the popups was clicked.
struct AppItemClickedEvent : IAdEvent, ICategoryAndStateProvider, IDataEvent {
    std::string ItemID() const override { return itemID; }
    std::string CategoryID() const override { return categoryID; }
    std::string Category() const override { return category; }
    std::string State() const override { return state; }
    AnalyticsData Data() const override { return data; }
    // Category and state stay.
    void Reset() override;
    static void Describe(TypeDescription<AppItemClickedEvent> type);

    // Where, and what there.
    std::string itemID;
    std::string Identifier;
    std::string categoryID;
    std::string category;
    std::string state;
    AnalyticsData data;
};

}
