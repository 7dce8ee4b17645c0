/*
 * Builds the list of carousel layouts in two steps. UpdateRoot first has Initialize refill it with
 * copies of the handler's enabled layouts, then lets the base class read the configuration, whose
 * entries change, replace, add or remove layouts by id. Starting from fresh copies on each update
 * means that a change which is no longer configured disappears again.
 */
#include "Game/Welcome/WelcomeConfig.h"

namespace Tarrowby {

using namespace Norvex;

// Null if there is no such class of layouts.
static std::shared_ptr<WelcomeFeaturedLayout> NewFeaturedLayout(std::string_view className) {
    // Only classes derived from WelcomeFeaturedLayout are searched, so a configured name can't
    // create an object of another kind.
    for (const Type *type : Type::AllDerivedFrom(Type::Of<WelcomeFeaturedLayout>())) {
        if (type->Name() == className)
            return Owned<WelcomeFeaturedLayout>(type->New<WelcomeFeaturedLayout>());
    }
    return nullptr;
}

WelcomeFeaturedLayout *WelcomeConfig::FindLayout(std::string_view id) const {
    // The comparison reads the id through each pointer, so the list must never hold null. The
    // result belongs to the list and may end with the next update.
    const auto found = std::ranges::find(FeaturedLayouts, id, &WelcomeFeaturedLayout::featuredLayoutId);
    return found == FeaturedLayouts.end() ? nullptr : found->get();
}

void WelcomeConfig::Initialize(const WelcomeConfigHandler &handler) {
    // Only the layouts are reset here; the level, the maximum and the section id keep their
    // values.
    FeaturedLayouts.clear();
    for (const Ref<WelcomeFeaturedLayout> &layout : handler.featuredLayouts) {
        if (!layout || !layout->enabled)
            continue;
        // Disabled layouts have been skipped by now, so two may share an id as long as only one is
        // enabled.
        if (FindLayout(layout->featuredLayoutId))
            throw DuplicateKeyError("Two featured layouts are called " + layout->featuredLayoutId);
        // Copied because ReadLayout changes layouts in place, which would otherwise alter the
        // handler's own objects.
        FeaturedLayouts.push_back(CopyOf(*layout));
    }
}

void WelcomeConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("minimumLevel", MinimumLevel)
        .Read("maxFeaturedBanners", MaxFeaturedBanners)
        .Read("featuredSectionLayoutId", FeaturedSectionLayoutId)
        .ReadWith("featuredLayouts", [&](const Value &entries) {
            // Entries apply in their order, so a later one with the same id works on the result of
            // the earlier one.
            for (const Value &entry : ConfigReader::To<List>(entries))
                ReadLayout(entry);
        });
}

// Changes the layout that has the entry's id, or adds one. If the entry names another class, the layout is replaced.
void WelcomeConfig::ReadLayout(const Value &entry) {
    const ConfigReader reader(entry);
    std::optional<std::string> id;
    reader.Read("featuredLayoutId", id);
    if (!id)
        return;
    const auto place = std::ranges::find(FeaturedLayouts, *id, &WelcomeFeaturedLayout::featuredLayoutId);
    const std::shared_ptr<WelcomeFeaturedLayout> existing = place == FeaturedLayouts.end() ? nullptr : *place;
    const Type &usual = existing ? Type::OfObject(*existing) : Type::Of<WelcomeFeaturedPriorityItemLayout>();
    // Stands if the entry names no type: an existing layout keeps its class, and a new one becomes
    // a WelcomeFeaturedPriorityItemLayout.
    std::string className(usual.Name());
    reader.Read("type", className);

    // With the class unchanged, the same object is edited. Another class starts from a new object
    // without the old values, and an unknown one leaves the list as it was.
    const auto layout = existing && className == usual.Name() ? existing : NewFeaturedLayout(className);
    if (!layout)
        return;
    layout->FromObject(entry);
    if (existing)
        *place = layout;
    else
        FeaturedLayouts.push_back(layout);
    // An entry can thus switch off a layout. One that Initialize left out as disabled isn't found
    // by its id, so an entry that enables it starts from a new object.
    if (!layout->enabled)
        std::erase(FeaturedLayouts, layout);
}

void WelcomeConfigHandler::UpdateRoot(const Dictionary &config) {
    // Must come before the base class reads the configuration, or the reset would wipe out the
    // configured changes.
    Require(Data(), "root").Initialize(*this);
    ConfigRootHandler::UpdateRoot(config);
}

void WelcomeConfig::Describe(TypeDescription<WelcomeConfig> type) { type.Mark(ConfigRootAttribute{"welcome"}); }
void WelcomeConfigHandler::Describe(TypeDescription<WelcomeConfigHandler> type) {
    type.Base<ConfigRootHandler<WelcomeConfig>>().Fields<&WelcomeConfigHandler::featuredLayouts>();
}
DESCRIBED_TYPE(WelcomeConfig, "Tarrowby.WelcomeConfig")
DESCRIBED_TYPE(WelcomeConfigHandler, "Tarrowby.WelcomeConfigHandler")

}
