#pragma once

#include "Foundation/Target.h"

#include <memory>
#include <string_view>
#include <vector>

namespace Hostside {
class Transform;
}
namespace Norvex {
class IComponentHolder;
}

namespace Tarrowby {

struct WelcomeFeaturedEventItemLayout;
struct WelcomeFeaturedGameTipItemLayout;
struct WelcomeFeaturedLayout;
class WelcomeScreenFactory;

// Says what the welcome screen shows: a carousel of banners, and a list with a tile for each event. Don't keep the
// returned lists: they change when the screen opens and when the configuration does.
class IWelcomeService {
public:
    virtual ~IWelcomeService() = default;

    // Once the carousel has this many banners, nothing more is added. A group is always added whole, so there can be a
    // few more.
    virtual int32_t MaxFeaturedBanners() const = 0;
    // The elements of the carousel, in their order.
    virtual const std::vector<Ref<WelcomeFeaturedLayout>> &CurrentFeaturedLayouts() const = 0;
    // Shuffled each time the screen opens.
    virtual const std::vector<Ref<WelcomeFeaturedGameTipItemLayout>> &CurrentGameTipLayouts() const = 0;
    // Whether the screen has anything to show.
    virtual bool HasActiveEvents() const = 0;
    // The models of events and achievements, the most important first. The caller decides which of them are due.
    virtual const std::vector<Ref<Norvex::IComponentHolder>> &CurrentEvents() const = 0;
    // Creates the factory for tiles and banners. What it makes is kept below factoryParent.
    virtual std::unique_ptr<WelcomeScreenFactory> CreateWelcomeScreenFactory(Hostside::Transform *factoryParent) = 0;
    // Returns the banner for a model, or null. `eventName` is the name of the model's asset, or that of its class
    // without the namespace.
    virtual WelcomeFeaturedEventItemLayout *GetFeaturedEventItemLayout(std::string_view eventName) const = 0;
};

}
