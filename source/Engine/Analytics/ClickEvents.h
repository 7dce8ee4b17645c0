#pragma once

#include "Engine/Analytics/EventFields.h"
#include "Engine/Services/IGameEvent.h"
#include "Hostside/Scene/Component.h"

#include <optional>
#include <string>

// Events that report clicks, and interfaces by which a button changes its reports.
namespace Norvex {

class IAdEvent : public IGameEvent, public IItemIDEvent, public ICategoryIDEvent {};

// A component on a button's object that names the button in reports of clicks. The default is the object's name.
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

// A component on a button's object that reports the button's clicks itself. Otherwise the screen reports them.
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
    // Clears all fields but category and state.
    void Reset() override;
    static void Describe(TypeDescription<AppItemClickedEvent> type);

    // The screen, or other place, where the click happened. The Identifier names what was clicked there.
    std::string itemID;
    std::string Identifier;
    std::string categoryID;
    std::string category;
    std::string state;
    AnalyticsData data;
};

}
