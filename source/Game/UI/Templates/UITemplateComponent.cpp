/*
 * Loads a template asset, hands out instances of it and takes them back into a pool for reuse.
 * LoadAsset moves the state from NotLoaded to Loading, and OnTemplateLoaded moves it on to Loaded,
 * or back to NotLoaded after a failure, so that the load can be tried again. GetTemplateInstance
 * needs the Loaded state and prefers a pooled instance to a new one. Whether a template should be
 * shown is a separate question, which depends on the model as well as on the state.
 */
#include "Game/UI/Templates/UITemplateComponent.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/EventKit/IEventTraits.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/ComponentHolder.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

using Norvex::Services;

static void ReportTemplateError(const std::string &what) {
    Services::GetLogger<UITemplateComponent>().Error("UI Template Component Error: {0}", what);
}

// --- Loading ---

void UITemplateComponent::LoadAsset() {
    // Repeated calls are harmless: while a load is under way or done, they start nothing.
    if (state != AssetState::NotLoaded)
        return;
    // The state is still NotLoaded here, so LoadAsset can be called again once the bundle is
    // ready. On the web, this check is skipped.
    if (!Platform::IsWeb && !Services::Asset()->IsAssetAvailable(templateGuid))
        return ReportTemplateError(Format("attempting to load an asset ({0}) from an unavailable bundle. Please ensure "
                                          "the bundle is ready before calling LoadAsset",
                                          templateGuid));
    // Set before the load is requested, so that it can't overwrite the state set by
    // OnTemplateLoaded if that were called at once.
    state = AssetState::Loading;
    Services::Asset()
        ->Load<SceneObject>(templateGuid, Norvex::AssetLoadPriority::High)
        ->WithValue(Delegate(this, &UITemplateComponent::OnTemplateLoaded));
}

void UITemplateComponent::LoadUITemplateComponentAssets(const Norvex::IComponentHolder &model) {
    for (const Owned<DataAsset> &component : model.Components())
        if (const auto part = dynamic_cast<UITemplateComponent *>(component.get()))
            part->LoadAsset();
}

void UITemplateComponent::OnTemplateLoaded(const Ref<SceneObject> &loaded) {
    // Taken out first, so that each callback runs for one load at most and may add new ones while
    // the loop runs. After a failure they are dropped without being called.
    const std::vector<Action> waiting = std::exchange(OnLoadSuccess, {});
    templateAsset = loaded;
    state = loaded ? AssetState::Loaded : AssetState::NotLoaded;
    if (!loaded)
        return ReportTemplateError(templateGuid + " failed to load");
    for (const Action &callback : waiting)
        callback();
}

// --- Visibility ---

bool UITemplateComponent::IsOnShow(const Norvex::IComponentHolder &model) {
    // Checked first, since an achievement may be an event, too.
    if (const auto *achievement = dynamic_cast<const IAchievementModel *>(&model))
        return achievement->CanShowComponents();
    const auto *event = dynamic_cast<const Norvex::IEventModel *>(&model);
    // A model that is neither an achievement nor an event is always on show.
    return !event || event->IsActive();
}

bool UITemplateComponent::ShouldShow(Norvex::IComponentHolder &model) const {
    const auto *helper = model.GetComponent<FeatureServiceHelper>();
    // Loading is enough to pass, so a template may be due to show while GetTemplateInstance still
    // returns null.
    if (state == AssetState::NotLoaded || (helper && !helper->FeatureServiceReady()))
        return false;
    // An achievement that is also an event takes this way, but IsOnShow still judges it as an
    // achievement.
    if (auto *event = dynamic_cast<Norvex::IEventModel *>(&model))
        return ShouldShow(*event);
    const auto *achievement = dynamic_cast<const IAchievementModel *>(&model);
    return !achievement || ShouldShow(*achievement);
}

bool UITemplateComponent::ShouldShow(Norvex::IEventModel &model) const { return IsOnShow(model); }
bool UITemplateComponent::ShouldShow(const IAchievementModel &model) const { return IsOnShow(model); }

bool FeaturedUITemplateComponent::ShouldShow(Norvex::IComponentHolder &model) const {
    // A model that isn't a featured event skips the featured test and is judged by the base class
    // alone.
    const auto *event = dynamic_cast<const IFeaturedEvent *>(&model);
    return (!event || (int32_t(event->IsFeatured()) & FeaturedType()) == 1) && UITemplateComponent::ShouldShow(model);
}

// --- Instances ---

SceneObject *UITemplateComponent::GetTemplateInstance(Transform *parent) {
    if (state != AssetState::Loaded || !templateAsset)
        return nullptr;
    SceneObject *instance = TakeFromPool();
    if (instance)
        instance->GetTransform()->SetParent(parent, false);
    else {
        instance = Instantiate(templateAsset, parent);
        // Only needed for a new instance, as a pooled one keeps the releaser it was given here. It
        // leads the instance back to this pool.
        if (auto *releaser = instance->GetComponent<ITemplateComponentReleaser>())
            releaser->Releaser = this;
    }
    instance->SetActive(true);
    return instance;
}

SceneObject *UITemplateComponent::TakeFromPool() {
    // ReleaseInstance adds no null objects, so a null entry is an instance that was destroyed
    // while it was in the pool.
    std::erase(pool, nullptr);
    if (pool.empty())
        return nullptr;
    SceneObject *instance = pool.front().Get();
    pool.pop_front();
    return instance;
}

void UITemplateComponent::ReleaseInstance(SceneObject *obj) {
    if (!obj)
        return;
    // The instance is hidden but keeps its parent until GetTemplateInstance gives it a new one.
    obj->SetActive(false);
    pool.emplace_back(obj);
}

void UITemplateComponent::RejectInstance(SceneObject &instance, const Type &missing) {
    ReportTemplateError(Format("{0}'s template asset does not have a component of type: {1}", Name(), missing.Name()));
    // The instance goes back to the pool instead of being destroyed, so a later request may get it
    // again.
    ReleaseInstance(&instance);
}

// Returns false if no releaser is set, in which case the object is left as it was and the caller
// still has to deal with it.
bool TemplateComponentReleaserExtensions::Release(const ITemplateComponentReleaser &releaser, SceneObject *obj) {
    if (releaser.Releaser)
        releaser.Releaser->ReleaseInstance(obj);
    return bool(releaser.Releaser);
}

// --- Descriptions ---

void FeatureServiceHelper::Describe(TypeDescription<FeatureServiceHelper> type) {
    type.Base<DataAsset>().Fields<&FeatureServiceHelper::featureServiceReadyValidator>();
}
void UITemplateComponent::Describe(TypeDescription<UITemplateComponent> type) {
    type.Base<DataAsset>().Fields<&UITemplateComponent::templateGuid>();
}
void FeaturedUITemplateComponent::Describe(TypeDescription<FeaturedUITemplateComponent> type) {
    type.Base<UITemplateComponent>();
}
DESCRIBED_TYPE(FeatureServiceHelper, "Tarrowby.FeatureServiceHelper")
DESCRIBED_TYPE(UITemplateComponent, "Tarrowby.UITemplateComponent")
DESCRIBED_TYPE(FeaturedUITemplateComponent, "Tarrowby.FeaturedUITemplateComponent")

}
