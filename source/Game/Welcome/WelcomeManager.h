#pragma once

#include "Game/Welcome/IWelcomeService.h"
#include "Game/Welcome/WelcomeScreenFactory.h"

#include "Engine/Services/BlockadeToken.h"
#include "Foundation/Random.h"

namespace Norvex {
class IEventModelManager;
}

namespace Tarrowby {

// Sorts the layouts of one section: null, then those with a priority, the lowest first, then the others.
struct WelcomeFeaturedLayoutPriorityComparer {
    bool operator()(const WelcomeFeaturedLayout *x, const WelcomeFeaturedLayout *y) const;
};

// Plans the welcome screen by the root "welcome" of the configuration, and loads its templates at the launch, which
// waits for them.
class WelcomeManager final : public Target, public IWelcomeService {
public:
    struct Config {
        std::vector<Ref<WelcomeFactoryDefinition>> definitions;
    };

    explicit WelcomeManager(const Config &config);

    int32_t MaxFeaturedBanners() const override;
    const std::vector<Ref<WelcomeFeaturedLayout>> &CurrentFeaturedLayouts() const override {
        return currentFeaturedLayouts;
    }
    const std::vector<Ref<WelcomeFeaturedGameTipItemLayout>> &CurrentGameTipLayouts() const override {
        return currentGameTipLayouts;
    }
    bool HasActiveEvents() const override;
    const std::vector<Ref<Norvex::IComponentHolder>> &CurrentEvents() const override { return currentEvents; }
    std::unique_ptr<WelcomeScreenFactory> CreateWelcomeScreenFactory(Transform *factoryParent) override;
    WelcomeFeaturedEventItemLayout *GetFeaturedEventItemLayout(std::string_view eventName) const override;

    static void Describe(TypeDescription<WelcomeManager> type);

private:
    void Initialize();

    // Plans the carousel anew. An error in the layouts is logged, and those that were read before it are used.
    void UpdateFeaturedLayouts();
    void RebuildFeaturedLayouts();
    void OnWelcomeScreenStart();
    void ShuffleGameTips();
    void ResetEvents();
    Routine LoadTemplates(Action onComplete);
    void OnTemplateLoaded(const WelcomeFactoryDefinition &definition, const Ref<SceneObject> &loaded);

    const std::vector<Ref<WelcomeFactoryDefinition>> definitions;
    WelcomeScreenFactory::Templates factoryTemplates;
    size_t toLoad = 0;

    std::vector<Ref<WelcomeFeaturedLayout>> currentFeaturedLayouts;
    // The banners for events, by the name of the event model's asset, or of its class without the namespace.
    std::map<std::string, Ref<WelcomeFeaturedEventItemLayout>, std::less<>> currentFeaturedEventLayouts;
    std::vector<Ref<WelcomeFeaturedGameTipItemLayout>> currentGameTipLayouts;
    std::vector<Ref<Norvex::IComponentHolder>> currentEvents;
    RandomGenerator random;
    std::optional<Norvex::BlockadeToken> loadingToken;
};

}
