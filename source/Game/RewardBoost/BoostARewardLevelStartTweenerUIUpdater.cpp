/*
 * Shows which reward boost is active and moves its icon into place at the start of a level. Once a
 * level has loaded, the icon gets its sprite, and the object for the current screen layout begins
 * to wait at the starting point. Either the tween event or a turn of the screen ends the wait.
 * Both handlers are removed together, so whichever event comes first cancels the other.
 */
#include "Game/RewardBoost/BoostARewardLevelStartTweenerUIUpdater.h"

#include "Game/Events/BoosterEvents.h"
#include "Game/RewardBoost/IBoostARewardManager.h"
#include "Game/UI/Motion/SequencedTweener.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/UIComponentRegistry.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using BoostIcon = BoostARewardLevelStartTweenerUIUpdater;

void BoostIcon::OnCreated() {
    // This subscription isn't kept in `handlers`, so StopWaiting leaves it in place and further
    // level loads are still noticed.
    Norvex::Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this, &BoostIcon::OnLevelLoadComplete);
}

void BoostIcon::OnLevelLoadComplete() {
    // Done before the layout is compared, so that the icon of the other layout is also right if
    // the screen is turned to it later.
    UpdateIcon();
    // Only tells portrait from landscape, because one layout serves both landscape orientations.
    const auto simplified = Norvex::UIComponentRegistry::ToSimpleOrientation;
    if (simplified(Screen::Orientation()) != simplified(orientation))
        return;
    handlers.Add<Norvex::ScreenOrientationChangeEvent>(this, &BoostIcon::OnOrientationChange);
    handlers.Add<BoostARewardPreGameTweenEvent>(this, &BoostIcon::OnPreGameTween);
    image->GetTransform()->SetPosition(startingPoint->Position());
}

void BoostIcon::UpdateIcon() const {
    const Norvex::ServiceRef<IBoostARewardManager> manager;
    const auto timebox = manager ? manager->TimeboxState() : nullptr;
    // Without an active boost the image is switched off. The return below also protects the later
    // use of timebox, which may be null.
    image->SetEnabled(timebox && timebox->IsActive());
    if (!image->IsEnabled())
        return;
    const std::pair<std::string_view, Sprite *> icons[] = {
        {"BoostACoin", coinSprite.Get()}, {"BoostAMove", moveSprite.Get()}, {"BoostATicket", ticketSprite.Get()}};
    for (const auto &[id, sprite] : icons) {
        // An id that isn't in the list leaves the previous sprite in place.
        if (id == timebox->Id())
            image->SetSprite(sprite);
    }
}

void BoostIcon::OnPreGameTween() {
    // Comes before the flight, so that turning the screen during it doesn't make the icon jump to
    // its destination.
    StopWaiting();
    if (tweener)
        tweener->Play();
}

void BoostIcon::OnOrientationChange() {
    StopWaiting();
    // Takes the place of the flight: the icon goes straight to where the tweener would have
    // brought it, and a later tween event no longer moves it.
    image->GetTransform()->SetPosition(destination->Position());
}

void BoostIcon::StopWaiting() { handlers.Remove(); }

void BoostIcon::Describe(TypeDescription<BoostIcon> type) {
    type.Base<Component>()
        .Fields<&BoostIcon::image, &BoostIcon::coinSprite, &BoostIcon::moveSprite, &BoostIcon::ticketSprite,
                &BoostIcon::startingPoint, &BoostIcon::destination, &BoostIcon::orientation, &BoostIcon::tweener>();
}
DESCRIBED_TYPE(BoostIcon, "Tarrowby.BoostARewardLevelStartTweenerUIUpdater")

}
