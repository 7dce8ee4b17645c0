#pragma once

#include "Engine/Services/BlockadeToken.h"
#include "Engine/Utilities/Future.h"
#include "Engine/Utilities/Validators.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

class AbstractInGameBannerBinder;

// A banner, and before which levels it comes. Each feature lists its banners in its own lists/inGameBanners.
struct InGameBannerDefinition {
    WeakReference bannerTemplate;
    Ref<Norvex::AssetValidator> validator;

    const WeakReference &BannerTemplate() const { return bannerTemplate; }
    bool CanShow() const { return validator && validator->IsValid(); }

    static void Describe(TypeDescription<InGameBannerDefinition> type);
};

// Chooses a level's banners when it has loaded, and shows them in turn at StartInGameBanners. A tutorial or the level's
// end cuts that short, and banners that cannot be shown are skipped.
class InGameBannerController final : public Component {
public:
    static void Describe(TypeDescription<InGameBannerController> type);

protected:
    void OnCreated() override;

private:
    using Loading = Norvex::Future<Ref<SceneObject>>;

    void OnLevelLoad();
    void OnStartInGameBanners();
    // The banner starts again in the other layout.
    void OnScreenRotated() { ShowCurrentBanner(); }
    void OnAllBannersShown() { Clear(); }
    // Drops the banners if one takes too long to load, since the tutorial waits for them with the board switched off.
    void OnTutorialStarted();
    void GiveUpLoading();

    // Replaces a banner that is still there.
    void ShowCurrentBanner();
    void OnBannerTemplateLoaded(const Ref<SceneObject> &bannerTemplate, Loading *const &future);
    // Null if the banner cannot be shown.
    AbstractInGameBannerBinder *CreateBanner(const SceneObject *bannerTemplate) const;
    void OnAnimComplete();
    void RemoveCurrentBanner();
    void Clear();

    Ref<SceneObject> portraitBannerParent;
    Ref<SceneObject> landscapeBannerParent;
    std::vector<InGameBannerDefinition> bannerDefinitions;

    std::vector<WeakReference> bannersToShow;
    size_t currentBannerIndex = 0;
    Ref<AbstractInGameBannerBinder> currentBanner;
    std::shared_ptr<Loading> bannerLoading;
    std::unique_ptr<Norvex::BlockadeToken> blockadeToken;
};

}
