#pragma once

#include "Game/Welcome/WelcomeFeaturedLayouts.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

class WelcomeConfigHandler;

// From which level on the welcome screen shows, and what its carousel features.
class WelcomeConfig final : public Norvex::AbstractConfigRoot {
public:
    int32_t MinimumLevel = 0;
    int32_t MaxFeaturedBanners = 8;
    // The id of the section whose contents the carousel shows.
    std::string FeaturedSectionLayoutId;
    // The enabled layouts, each with an id of its own.
    std::vector<std::shared_ptr<WelcomeFeaturedLayout>> FeaturedLayouts;

    // Null if no such layout is enabled.
    WelcomeFeaturedLayout *FindLayout(std::string_view id) const;
    // Resets the layouts to copies of the designers' ones.
    void Initialize(const WelcomeConfigHandler &handler);

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<WelcomeConfig> type);

private:
    void ReadLayout(const Value &entry);
};

// Fills the WelcomeConfig: resets its layouts to copies of the featuredLayouts, then reads the configuration, which may
// change them.
class WelcomeConfigHandler final : public Norvex::ConfigRootHandler<WelcomeConfig> {
public:
    std::vector<Ref<WelcomeFeaturedLayout>> featuredLayouts;

    void UpdateRoot(const Dictionary &config) override;
    static void Describe(TypeDescription<WelcomeConfigHandler> type);
};

}
