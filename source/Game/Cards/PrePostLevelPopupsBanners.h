#pragma once

#include "Game/Cards/LevelGoalsBanner.h"

#include "Engine/UI/Binding/ComponentDrivers.h"

namespace Norvex {
class IEventModel;
}

// The popups before and after a level have one place for a banner: that of a live event, or else the level's goals.
namespace Tarrowby {

// The base of the banners in the popups before and after a level. A banner is bound only while it is shown there.
class PrePostLevelPopupsBanner : public Norvex::AbstractBindableComponentDriver {
public:
    static void Describe(TypeDescription<PrePostLevelPopupsBanner> type);
};

class PrePostLevelPopupsEventBanner : public PrePostLevelPopupsBanner {
public:
    // The model is set before each binding.
    Norvex::IEventModel *EventModel() const { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) { eventModel = model; }
    // The exact class of the models that it shows.
    virtual const Type &EventModelType() const = 0;

    static void Describe(TypeDescription<PrePostLevelPopupsEventBanner> type);

private:
    Norvex::IEventModel *eventModel = nullptr;
};

// The chef and a caption beside the goals.
class PrePostLevelPopupsGoalsBanner final : public PrePostLevelPopupsBanner {
public:
    enum class Context : int32_t { Win, Lose, Play };

    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<PrePostLevelPopupsGoalsBanner> type);

private:
    void SetupContextSpecificUI();
    void ResetContextSpecificUI();

    Context viewContext = Context::Play;
    Ref<Label> bannerText;
    Ref<SceneObject> winLevelChefImageContainer;
    Ref<SceneObject> loseLevelChefImageContainer;
    Ref<SceneObject> playLevelChefImageContainer;
    // Shown while a gold medal can be won.
    Ref<SceneObject> playLevelFirstAttemptChefImageContainer;
    // Null if another component shows the goals.
    Ref<LevelGoalsBannerComponent> levelGoalsBanner;
};

// Shows the banner of a running event: among the events that have a banner, the one with the lowest priority value
// wins. In an event's own levels, only that event's banner can be shown.
class PrePostLevelPopupsBannerManager final : public Norvex::AbstractBindableComponentDriver {
public:
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<PrePostLevelPopupsBannerManager> type);

private:
    // All registered components but the banners.
    std::vector<Norvex::IBindableComponent *> OtherComponents() const;
    void SelectActiveBanner();
    void DisableAllBanners();
    static Norvex::IEventModel *GetContextEventModel();
    PrePostLevelPopupsEventBanner *FindBannerFor(const Norvex::IEventModel &model) const;
    void OnTemplateLoaded(SceneObject *bannerTemplate, Norvex::IEventModel *model, uint32_t forBinding);
    void ShowActiveBanner();

    Ref<Transform> bannersContainer;
    Ref<PrePostLevelPopupsBanner> defaultBanner;
    // The banners that designers have placed, and all that were loaded.
    std::vector<Ref<PrePostLevelPopupsEventBanner>> eventBanners;

    Ref<PrePostLevelPopupsBanner> activeBanner;
    // Whether the template of the chosen banner is still on its way.
    bool skipBannerBind = false;
    // Changes with each binding and unbinding, so that a template that arrives late is ignored.
    uint32_t binding = 0;
};

}
