#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Hostside/Scene/Component.h"

#include <map>
#include <optional>
#include <string>

// How clicks are reported, and what a button can say about its own.
namespace Norvex {

// What an event says beyond its usual fields.
using AnalyticsData = std::optional<std::map<std::string, std::string>>;

// Through these, analytics read the same fact from events of any class.
class IItemIDEvent {
public:
    virtual ~IItemIDEvent() = default;
    virtual std::string ItemID() const = 0;
};
class ICategoryIDEvent {
public:
    virtual ~ICategoryIDEvent() = default;
    virtual std::string CategoryID() const = 0;
};
class IDataEvent {
public:
    virtual ~IDataEvent() = default;
    virtual const AnalyticsData &Data() const = 0;
    virtual void SetData(AnalyticsData newData) = 0;
};
class IAdEvent : public IGameEvent, public IItemIDEvent, public ICategoryIDEvent {};

// Also for a component beside a button, whose clicks then say this.
class ICategoryAndStateProvider {
public:
    virtual ~ICategoryAndStateProvider() = default;
    virtual std::string Category() const = 0;
    virtual std::string State() const = 0;
};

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
    const AnalyticsData &Data() const override { return data; }
    void SetData(AnalyticsData newData) override { data = std::move(newData); }
    // Category and state stay.
    void Reset() override;

    // Where, and what there.
    std::string itemID;
    std::string Identifier;
    std::string categoryID;
    std::string category;
    std::string state;
    AnalyticsData data;
};

}
