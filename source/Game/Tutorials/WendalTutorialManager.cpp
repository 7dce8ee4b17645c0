/*
 * Chooses the set of tutorials that fits the player and connects the engine's tutorial manager
 * with the player's state, the configuration and analytics. The installer hands its sets over in a
 * Config, and the constructor picks the first that is valid. Later a change of the configuration
 * or the exit from a level leads to a new choice, unless a tutorial or a board is in use.
 * Completed tutorials are written to the user, whom the manager only refers to and who must
 * outlive it.
 */
#include "Game/Tutorials/WendalTutorialManager.h"

#include "Game/Configuration/GameConfig.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/TutorialEvents.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/Tutorials/TutorialLookups.h"
#include "Game/Tutorials/TutorialValidators.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

// The tutorial that explains a change to the map. Players who have never seen the old map don't get it.
static constexpr char newMapLayoutTutorial[] = "FTUE_ISLANDCANVAS_V2LAYOUT";

// Copies the sets, because they are searched again long after the Config was passed in.
WendalTutorialManager::WendalTutorialManager(const Config &config, User &user)
    : user(user), installerData(config.tutorialManagerDatas) {
    SetValidatedData();
    if (user.Sessions().SessionType() == Norvex::SessionType::Install)
        user.Tutorials().MarkCompleted(newMapLayoutTutorial);
    const auto events = Services::Event();
    events->AddEventHandler<JumpToEpisode>(this, &WendalTutorialManager::ForceCompleteRunningTutorials);
    // Both events can change which validators hold, so they share one handler.
    events->AddEventHandler<Norvex::ConfigChangeEvent>(this, &WendalTutorialManager::ChooseAnewBetweenLevels);
    events->AddEventHandler<ExitingLevel>(this, &WendalTutorialManager::ChooseAnewBetweenLevels);
}

// The order of the sets is their priority: if the validators of the second and third hold, the
// second is taken and the third isn't asked. A set without a validator is never chosen, so a
// fallback set needs one that holds.
void WendalTutorialManager::SetValidatedData() {
    for (const TutorialManagerData &set : installerData) {
        if (set.validator && set.validator->IsValid())
            return SetData(set);
    }
}

// Changing the set now would take the data away from under a running tutorial. A call that comes
// too early isn't remembered; the next event chooses by what holds then.
void WendalTutorialManager::ChooseAnewBetweenLevels() {
    if (!IsRunning() && !PlayedBoard())
        SetValidatedData();
}

// One level validator at or below the given level is enough, whatever its operator or level type.
// With 20, tutorials tied to 5 or 20 are marked and one tied to 21 isn't. Tutorials without a
// level validator stay as they are, and so do those of sets that aren't chosen.
void WendalTutorialManager::SetLastCompletedTutorialLevel(int32_t lastCompletedLevel) {
    const auto isPassed = [&](const Ref<Norvex::AssetValidator> &validator) {
        const auto gate = dynamic_cast<const LevelTutorialValidator *>(validator.Get());
        return gate && gate->GetLevel() <= lastCompletedLevel;
    };
    // There is no data as long as no set has been valid.
    if (!Data())
        return;
    for (const Ref<Norvex::TutorialDefinition> &tutorial : Data()->tutorials) {
        if (tutorial && std::ranges::any_of(tutorial->validators, isPassed))
            MarkCompleted(tutorial->Name());
    }
}

// Without a GameConfig the tutorials are off.
bool WendalTutorialManager::IsEnabled() const {
    const GameConfig *game = Services::Config()->Get<GameConfig>();
    return game && game->TutorialEnabled;
}

// False while a banner or the guide to the boxes is shown: both block BannerInput.
bool WendalTutorialManager::MayBegin() const {
    return !Services::Blockade()->IsBlocked(int(GameSpecificBlockadeType::BannerInput));
}

bool WendalTutorialManager::HasCompleted(const std::string &tutorialId) const {
    return user.Tutorials().HasCompleted(tutorialId);
}

// The mark comes first, so that ApplyChanges covers it.
void WendalTutorialManager::MarkCompleted(const std::string &tutorialId) {
    user.Tutorials().MarkCompleted(tutorialId);
    user.ApplyChanges();
}

// Step 3 of a tutorial with trackingId 12 gives 1203. Numbers stay distinct only below 100 steps:
// step 100 of 12 would give 1300, the same as step 0 of 13.
int32_t WendalTutorialManager::TrackingId() const {
    return CurrentTutorial() ? CurrentTutorial()->trackingId * 100 + CurrentStep() : -1;
}

std::string WendalTutorialManager::TrackingType() const {
    return CurrentTutorial() ? CurrentTutorial()->TrackingType() : std::string();
}

// Reports the combined number as stepNumber, not the bare step, so it must be split by 100 to get
// the step back.
void WendalTutorialManager::DoStepAnalytics() {
    GameTutorialStepEvent event;
    event.stepNumber = TrackingId();
    event.ConfigName = "default";
    event.TutorialType = TrackingType();
    event.TutorialLevel = user.GetComponent<ILevelProgressionManager>()->CurrentLevel();
    Services::Event()->Dispatch(event);
}

// Must set the same Config type that WendalTutorialManager names in its description, since its
// constructor takes that.
void TutorialManagerInstaller::SetConfigurationObject() {
    const auto config = std::make_shared<WendalTutorialManager::Config>();
    config->tutorialManagerDatas = tutorialManagerDatas;
    Services().SetServiceConfigurationObject<Norvex::ITutorialManager>(config);
}

void WendalTutorialManager::Describe(TypeDescription<WendalTutorialManager> type) {
    type.Interface<Norvex::ITutorialManager>().Constructor<const Config &, User &>().Mark(
        Norvex::ServiceConfigurationAttribute::Of<Config>());
}
void TutorialManagerInstaller::Describe(TypeDescription<TutorialManagerInstaller> type) {
    type.Base<AbstractServiceInstaller<Norvex::ITutorialManager, WendalTutorialManager>>()
        .Fields<&TutorialManagerInstaller::tutorialManagerDatas>();
}
DESCRIBED_TYPE(WendalTutorialManager, "Tarrowby.WendalTutorialManager")
DESCRIBED_TYPE(TutorialManagerInstaller, "Tarrowby.Installers.TutorialManagerInstaller")

}
