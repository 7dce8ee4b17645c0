/*
 * Keeps the star objects of a finished level and the number of stars earned, and tells listeners
 * when that number is set. Fill TweenerStars() before calling SetEarnedStars, because the size of
 * the list is the upper limit: with an empty list, every number becomes 0. Showing stars is
 * independent of this count. SetStarsActive switches whole objects, while ShowPostLevelStars
 * switches only their renderers.
 */
#include "Game/Rewards/Stars/PostLevelStarsManager.h"

#include "Game/UI/Motion/TweenerBinders.h"

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Renderer.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

void PostLevelStarsManager::SetStarsActive(bool active) {
    // Loops over a copy, so the loop stays valid if activating an object leads to a change of the
    // list.
    for (const Ref<AbstractTweenerBinder> &star : std::vector(tweenerStars)) {
        if (star)
            star->Host()->SetActive(active);
    }
}

void PostLevelStarsManager::ShowPostLevelStars(int32_t shown) {
    for (int32_t place = 0; place < std::ssize(tweenerStars); ++place) {
        const Ref<AbstractTweenerBinder> &star = tweenerStars[place];
        // With three stars and shown = 2, places 0 and 1 are drawn and place 2 is not. Zero or
        // less hides them all.
        if (Renderer *renderer = star ? star->GetComponent<Renderer>() : nullptr)
            renderer->SetEnabled(place < shown);
    }
}

void PostLevelStarsManager::SetEarnedStars(int32_t stars) {
    earnedStars = std::clamp(stars, 0, int32_t(tweenerStars.size()));
    NotifyListeners();
}

void PostLevelStarsManager::AddListener(const Action &action) {
    // Observable removes a listener by its connection, but callers only have their action, so the
    // two are stored together.
    actions.emplace_back(action, Observable::AddListener([action](Observable &) { action(); }));
}

void PostLevelStarsManager::RemoveListener(const Action &action) {
    // Removes the first match only, so an action that was added twice must be removed twice.
    const auto found = std::ranges::find(actions, action, &std::pair<Action, Connection>::first);
    if (found == actions.end())
        return;
    Observable::RemoveListener(found->second);
    actions.erase(found);
}

void PostLevelStarsManager::Describe(TypeDescription<PostLevelStarsManager> type) {
    type.Interface<IPostLevelStarsManager>().Constructor<const Config &>().Mark(
        Norvex::ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(PostLevelStarsManager, "Tarrowby.PostLevelStarsManager")

class PostLevelStarsManagerInstaller final
    : public Norvex::AbstractServiceInstaller<IPostLevelStarsManager, PostLevelStarsManager> {
public:
    static void Describe(TypeDescription<PostLevelStarsManagerInstaller> type) {
        type.Base<AbstractServiceInstaller>().Fields<&PostLevelStarsManagerInstaller::numStars>();
    }

private:
    void SetConfigurationObject() override {
        // Config's own default is 0, so the manager gets its number of stars from this installer.
        Services().GetServiceConfigurationObject<IPostLevelStarsManager, PostLevelStarsManager::Config>()->numStars =
            numStars;
    }

    int32_t numStars = 3;
};
DESCRIBED_TYPE(PostLevelStarsManagerInstaller, "Tarrowby.PostLevelStarsManagerInstaller")

}
