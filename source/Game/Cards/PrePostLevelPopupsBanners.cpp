/*
 * Fills the banner place of the popups before and after a level, either with a running event's
 * banner or with the level's goals. On binding, the manager ranks the active events and then takes
 * one of three paths: it shows the default banner, reuses an event banner it already holds, or
 * loads a template and shows the result when that arrives. The goals banner picks its picture and
 * caption by context and by the gold medal's state. A counter that changes with each binding and
 * unbinding ties a pending load to the binding that asked for it.
 */
#include "Game/Cards/PrePostLevelPopupsBanners.h"

#include "Game/EventKit/Level/IEventBannerComponentsConfig.h"
#include "Game/LiveEvents/SideContent/IFlexibleSideContentWorld.h"
#include "Game/Player/IGoldMedalProgression.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/Priority.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::IEventModel;
using Norvex::ServiceRef;
using Norvex::Services;

static constexpr std::string_view WIN_LEVEL_BANNER_TEXT_KEY = "league_outro_heading_text";
// Losing and playing share one text, so only the chef tells these two contexts apart.
static constexpr std::string_view LOSE_LEVEL_BANNER_TEXT_KEY = "playlevel_body_collection";
static constexpr std::string_view PLAY_LEVEL_BANNER_TEXT_KEY = "playlevel_body_collection";

// The world that the player is in, if it is a T.
template <typename T>
static T *CurrentWorldAs() {
    // Null stands for three cases: no user, a user without the progression component, or a current
    // model of another class. Callers need just one test.
    const ServiceRef<User> user;
    const auto progression = user ? user->GetComponent<ILevelProgressionManager>() : nullptr;
    return progression ? dynamic_cast<T *>(&progression->CurrentModel()) : nullptr;
}

// --- The goals ---

void PrePostLevelPopupsGoalsBanner::Bind() {
    PrePostLevelPopupsBanner::Bind();
    SetupContextSpecificUI();
    // The chef and caption are already set here. An exception from the goals is logged and goes no
    // further, so the rest of the banner stays usable and the manager's binding completes.
    try {
        if (levelGoalsBanner)
            levelGoalsBanner->SetupView(false);
    } catch (...) {
        Norvex::CaughtExceptionLogger::Error<PrePostLevelPopupsGoalsBanner>();
    }
}

void PrePostLevelPopupsGoalsBanner::Unbind() {
    ResetContextSpecificUI();
    PrePostLevelPopupsBanner::Unbind();
}

// True only until the first attempt: any state other than NotAttempted brings back the ordinary
// chef.
static bool CanWinGoldMedal() {
    auto *world = CurrentWorldAs<IGoldMedalProgression>();
    return world && world->GoldMedalData().IsGoldMedalActive() &&
           world->GoldMedalData().GetCurrentGoldMedalState() == GoldMedalStateEnum::NotAttempted;
}

void PrePostLevelPopupsGoalsBanner::SetupContextSpecificUI() {
    // Hiding everything first means that at most one chef is visible, even if this runs twice. A
    // context that matches no case leaves the banner without chef and caption.
    ResetContextSpecificUI();
    const auto show = [this](const Ref<SceneObject> &chef, std::string_view key) {
        chef->SetActive(true);
        bannerText->SetText(Services::Translation()->Translate(key));
    };
    switch (viewContext) {
    case Context::Win:
        return show(winLevelChefImageContainer, WIN_LEVEL_BANNER_TEXT_KEY);
    case Context::Lose:
        return show(loseLevelChefImageContainer, LOSE_LEVEL_BANNER_TEXT_KEY);
    case Context::Play:
        return show(CanWinGoldMedal() ? playLevelFirstAttemptChefImageContainer : playLevelChefImageContainer,
                    PLAY_LEVEL_BANNER_TEXT_KEY);
    }
}

void PrePostLevelPopupsGoalsBanner::ResetContextSpecificUI() {
    bannerText->SetText("");
    for (const Ref<SceneObject> &chef : {winLevelChefImageContainer, loseLevelChefImageContainer,
                                         playLevelChefImageContainer, playLevelFirstAttemptChefImageContainer})
        chef->SetActive(false);
}

// --- Choosing the banner ---

namespace {

// The model is a plain pointer, used only while the choice is being made; a load that outlasts it
// keeps the event's id instead.
struct BannerCandidate {
    int32_t priority;
    IEventModel *model;
    WeakReference bannerTemplate;
};

// With a null onlyOf, all active events compete; otherwise just that one can be found. The result
// is empty if no candidate has a banner.
std::optional<BannerCandidate> FindBestBanner(const IEventModel *onlyOf) {
    const ServiceRef<Norvex::IEventModelManager> events;
    std::optional<BannerCandidate> best;
    for (IEventModel *model : events ? events->AllEvents() : Norvex::IEventModelManager::Events()) {
        if (!model || !model->IsActive() || (onlyOf && model != onlyOf))
            continue;
        const auto *banners = model->GetComponent<IEventBannerComponentsConfig>();
        const WeakReference banner =
            banners ? banners->GetBannerWeakRefForContext(ParentPopupContext::PrePostLevelPopups) : WeakReference();
        const auto *ranked = dynamic_cast<const Norvex::IPriority *>(model);
        // An event without a priority counts as 0, so it beats an event with 5 but loses to one
        // with -1.
        const int32_t priority = ranked ? ranked->Priority() : 0;
        // The strict comparison keeps the earlier event on a tie: with priorities 5, 2 and 2, the
        // second event wins.
        if (!banner.IsEmpty() && (!best || priority < best->priority))
            best = {priority, model, banner};
    }
    return best;
}

}

std::vector<Norvex::IBindableComponent *> PrePostLevelPopupsBannerManager::OtherComponents() const {
    // This is a copy, so erasing from it leaves the registered components alone. Banners are taken
    // out because the manager binds just the active one itself.
    std::vector<Norvex::IBindableComponent *> others = Components();
    std::erase_if(others,
                  [](auto *component) { return dynamic_cast<PrePostLevelPopupsBanner *>(component) != nullptr; });
    return others;
}

void PrePostLevelPopupsBannerManager::Bind() {
    for (Norvex::IBindableComponent *component : OtherComponents())
        component->Bind();
    // From here on, a template requested by an earlier binding no longer matches and can't change
    // what is shown.
    ++binding;
    // SelectActiveBanner only ever sets this flag, so it has to be cleared before each choice.
    skipBannerBind = false;
    SelectActiveBanner();
    if (!skipBannerBind)
        ShowActiveBanner();
}

void PrePostLevelPopupsBannerManager::Unbind() {
    for (Norvex::IBindableComponent *component : OtherComponents())
        component->Unbind();
    ++binding;
    // The member is emptied before the banner is unbound, so a second Unbind finds no banner to
    // undo. While a template is loading there is none either, and changing the counter is enough.
    if (const Ref<PrePostLevelPopupsBanner> banner = std::exchange(activeBanner, nullptr)) {
        banner->Unbind();
        banner->Host()->SetActive(false);
    }
}

void PrePostLevelPopupsBannerManager::ShowActiveBanner() {
    if (!activeBanner)
        return;
    activeBanner->Host()->SetActive(true);
    activeBanner->Bind();
}

void PrePostLevelPopupsBannerManager::DisableAllBanners() {
    if (defaultBanner)
        defaultBanner->Host()->SetActive(false);
    for (const Ref<PrePostLevelPopupsEventBanner> &banner : eventBanners) {
        if (banner)
            banner->Host()->SetActive(false);
    }
}

IEventModel *PrePostLevelPopupsBannerManager::GetContextEventModel() { return CurrentFlexibleSideContentEvent(); }

PrePostLevelPopupsEventBanner *PrePostLevelPopupsBannerManager::FindBannerFor(const IEventModel &model) const {
    for (const Ref<PrePostLevelPopupsEventBanner> &banner : eventBanners) {
        // Classes are compared exactly: a banner for a base class doesn't match a derived model.
        // Events of the same class share one banner, which is why its model is set anew each time.
        if (banner && &banner->EventModelType() == &Type::OfObject(model))
            return banner.Get();
    }
    return nullptr;
}

void PrePostLevelPopupsBannerManager::SelectActiveBanner() {
    DisableAllBanners();
    // The default stands unless an event's banner is found below.
    activeBanner = defaultBanner;
    const std::optional<BannerCandidate> best = FindBestBanner(GetContextEventModel());
    if (!best)
        return;
    if (PrePostLevelPopupsEventBanner *banner = FindBannerFor(*best->model)) {
        banner->SetEventModel(best->model);
        activeBanner = banner;
        return;
    }
    // Set before the load starts, so that Bind leaves the showing to OnTemplateLoaded.
    skipBannerBind = true;
    activeBanner = nullptr;
    // The event may be gone when the template has been loaded, so it is looked up again.
    const auto onLoaded = [this, id = best->model->Id(), asked = binding](const Ref<SceneObject> &loaded) {
        OnTemplateLoaded(loaded.Get(), ServiceRef<Norvex::IEventModelManager>()->GetEventById(id), asked);
    };
    Services::Asset()->Load<SceneObject>(best->bannerTemplate)->WithValue({this, onLoaded});
}

void PrePostLevelPopupsBannerManager::OnTemplateLoaded(SceneObject *bannerTemplate, IEventModel *model,
                                                       uint32_t forBinding) {
    if (!bannerTemplate)
        return;
    // The search is repeated because another load may have added this banner in the meantime; a
    // second instance is then not created.
    PrePostLevelPopupsEventBanner *banner = model ? FindBannerFor(*model) : nullptr;
    // The template itself is checked for the component, so an unsuitable one is never
    // instantiated.
    if (model && !banner && bannerTemplate->GetComponent<PrePostLevelPopupsEventBanner>()) {
        banner = Instantiate(bannerTemplate, bannersContainer.Get())->GetComponent<PrePostLevelPopupsEventBanner>();
        eventBanners.emplace_back(banner)->Host()->SetActive(false);
    }
    // Checked only after the new banner has been stored, so a late load still serves the next
    // binding. For example, a load asked for at binding 1 arrives after Unbind has made it 2: the
    // banner is kept hidden, and nothing is shown.
    if (forBinding != binding)
        return;
    if (banner)
        banner->SetEventModel(model);
    // The default returns if the event has ended during the load or the template has no event
    // banner.
    activeBanner = banner ? banner : defaultBanner.Get();
    ShowActiveBanner();
}

void PrePostLevelPopupsBanner::Describe(TypeDescription<PrePostLevelPopupsBanner> type) {
    type.Base<AbstractBindableComponentDriver>();
}
void PrePostLevelPopupsEventBanner::Describe(TypeDescription<PrePostLevelPopupsEventBanner> type) {
    type.Base<PrePostLevelPopupsBanner>();
}
void PrePostLevelPopupsGoalsBanner::Describe(TypeDescription<PrePostLevelPopupsGoalsBanner> type) {
    using Self = PrePostLevelPopupsGoalsBanner;
    type.Base<PrePostLevelPopupsBanner>()
        .Fields<&Self::viewContext, &Self::bannerText, &Self::winLevelChefImageContainer,
                &Self::loseLevelChefImageContainer, &Self::playLevelChefImageContainer,
                &Self::playLevelFirstAttemptChefImageContainer, &Self::levelGoalsBanner>();
}
// The active banner, the flag and the counter are left out, as Bind and Unbind set them at run
// time.
void PrePostLevelPopupsBannerManager::Describe(TypeDescription<PrePostLevelPopupsBannerManager> type) {
    type.Base<AbstractBindableComponentDriver>()
        .Fields<&PrePostLevelPopupsBannerManager::bannersContainer, &PrePostLevelPopupsBannerManager::defaultBanner,
                &PrePostLevelPopupsBannerManager::eventBanners>();
}
// A new context needs an entry here and a case in SetupContextSpecificUI, whose switch has no
// default.
DESCRIBED_ENUM(PrePostLevelPopupsGoalsBanner::Context, "Tarrowby.UI.Components.PrePostLevelPopupsGoalsBanner.Context",
               {"Win", PrePostLevelPopupsGoalsBanner::Context::Win},
               {"Lose", PrePostLevelPopupsGoalsBanner::Context::Lose},
               {"Play", PrePostLevelPopupsGoalsBanner::Context::Play})
DESCRIBED_TYPE(PrePostLevelPopupsBanner, "Tarrowby.UI.Components.PrePostLevelPopupsBanner")
DESCRIBED_TYPE(PrePostLevelPopupsEventBanner, "Tarrowby.UI.Components.PrePostLevelPopupsEventBanner")
DESCRIBED_TYPE(PrePostLevelPopupsGoalsBanner, "Tarrowby.UI.Components.PrePostLevelPopupsGoalsBanner")
DESCRIBED_TYPE(PrePostLevelPopupsBannerManager, "Tarrowby.UI.Components.PrePostLevelPopupsBannerManager")

}
