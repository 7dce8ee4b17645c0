#pragma once

#include "Game/Map/Badges/IMapBadge.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/BindableContainers.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Frames/Routine.h"
#include "Hostside/Window/Screen.h"

#include <map>
#include <set>

namespace Norvex {
class IEventModel;
}

namespace Tarrowby {

class BadgeSliderManager;
class IAchievementModel;
class IEventBadgeConfig;
class IWelcomeScreenBadge;
class IslandCanvasV2HomePage;
class IUnlimitedBoostersBadge;

// Knows which events and achievements want a badge on the map, and where badges go.
class BaseBadgeManager : public Norvex::BindableComponentContainer {
public:
    static void Describe(TypeDescription<BaseBadgeManager> type);

protected:
    struct ShowableModel {
        std::string Id;
        const IEventBadgeConfig *BadgeConfig;
    };
    // Events come before achievements.
    static std::vector<ShowableModel> GetShowableModels();
    static bool IsEventModelShowable(Norvex::IEventModel &model);
    static bool IsAchievementModelShowable(const IAchievementModel &model);

    // The columns on the left and on the right.
    Ref<RectTransform> eventsRoot, salesRoot;
};

// Shows the two columns of badges beside the map's home page: one badge for each event and achievement that wants one,
// and some without a model. Updates them when a change is announced or an event ends.
class BadgeManager final : public BaseBadgeManager, public Norvex::IComponentBinderOf<IMapBadge> {
public:
    // Keys are the ids of the badges' models, or the names of badges without a model.
    using BadgeInstances = std::map<std::string, Ref<IWendalMapBadge>, std::less<>>;

    BadgeManager();
    ~BadgeManager() override;

    void Bind() override;
    void Unbind() override;

    void CheckBadgeLayout() { TryUpdateBadgeLayout(); }
    // Removes the badges whose time is over, and loads new ones. Returns false, and doesn't call back, if there are no
    // new ones.
    bool TryUpdateBadgeLayout(const Action &afterLayoutUpdated = {});

    // Returns the seconds that the longest animation takes.
    float PlayMapAnimations();
    // Returns the name by which the configuration places the badge; nullopt if there is no such badge.
    std::optional<std::string> TryGetBadgeModelForBadge(std::string_view badgeId) const;
    // Whether the first badge stands before the other: the left column comes before the right one.
    bool BadgePriorityComparer(std::string_view badgeId, std::string_view otherBadgeId) const;

    const BadgeInstances &ActiveBadgeInstances() const { return activeBadgeInstances; }
    BadgeSliderManager &SliderManager() const { return *sliderManager; }

    static void Describe(TypeDescription<BadgeManager> type);

private:
    struct BadgeConfigInternal {
        // Empty for a badge that stands on the map from the start.
        WeakReference BadgeTemplate;
        std::string BadgeModel;
        // Whether the badge has not been shown yet.
        bool RequiresActivation = false;
    };
    using BadgeIds = std::set<std::string, std::less<>>;

    void TimedEventsBadgeActiveStateHandler(bool hasActiveBoosters);

    void LookForEnds();
    // Badges whose event or achievement no longer wants them.
    BadgeIds EndedBadges() const;

    // Add the badges that are wanted, and remove their ids from `expired`.
    void AddModelBadges(BadgeIds &expired);
    void CheckAndAddCustomBadges(BadgeIds &expired);
    void AddPrePlacedBadge(std::string_view badgeId, IWendalMapBadge *badge, bool requiresActivation,
                           BadgeIds &expired);
    void CheckAndAddTemplateSaleBadge(BadgeIds &expired);

    void LoadTemplate(const std::string &badgeId);
    void OnTemplateLoaded(const std::string &badgeId, SceneObject *badgeTemplate);
    void DeactivateAndRemoveBadges(const BadgeIds &expired);

    Routine FinishLayout();
    void InstantiateBadgeTemplates();
    void InstantiateBadge(const std::string &badgeId, const BadgeConfigInternal &config, SceneObject &badgeTemplate);
    void SortAndActivateBadges();
    void RegisterUIComponent(const IWendalMapBadge &badge, bool isShown) const;

    // Each may be null.
    Ref<IWelcomeScreenBadge> welcomeScreenBadge;
    Ref<IUnlimitedBoostersBadge> timedEventsBadge;
    Ref<IWendalMapBadge> crmSaleBadge;
    Ref<IWendalMapBadge> crmMapReadyBadge;
    WeakReference templateSaleBadgeWeakRef;
    // Reports the clicks on badges.
    Ref<IslandCanvasV2HomePage> badgeCanvas;
    // The badges are registered under this orientation in the UI component registry.
    ScreenOrientation orientation = ScreenOrientation::AutoRotation;

    BadgeInstances activeBadgeInstances;
    std::map<std::string, BadgeConfigInternal, std::less<>> activeBadgeConfigs;
    // Badges whose templates are still loading, and loaded templates from which the badges are still to be made.
    BadgeIds unloadedBadges;
    std::map<std::string, Ref<SceneObject>> pendingBadgeInstances;

    // Whether some badges have no place yet. It stays true if the routine that places them is stopped, so that the next
    // update places them.
    bool needsLayout = false;
    std::vector<Action> afterLayout;
    Routine badgeInitEnumerator;
    Routine farewell;
    const std::unique_ptr<BadgeSliderManager> sliderManager;
    Norvex::BusHandlers handlers;
};

}
