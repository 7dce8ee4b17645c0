/*
 * Places extra views at the level buttons: those of live events that show progress on the map, and
 * the box for the next pet. Event views collect in levelButtonObjects, while the box is a single
 * view that is moved when the next pet changes. Placing event views only adds to the list, so a
 * refresh cleans up before it places them again.
 */
#include "Game/Map/Island/IslandDefault.h"

#include "Game/Map/Island/MapProgression.h"
#include "Game/Map/Objects/LevelButton.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using namespace Norvex;

static void PutOnButton(View &view, const LevelButton &button) {
    // Position and scale are copied once, so the view must be placed again if the button changes.
    view.SetLocalPosition(button.Position());
    view.GetTransform()->SetLocalScale(button.Scale());
}

// --- Live events ---

void IslandDefault::PlaceProgressionRewards() {
    const ServiceRef<IEventModelManager> events;
    if (!events)
        return;
    // Begins with the lowest level, which may be anywhere if the levels form a ring.
    std::vector<Ref<LevelButton>> buttons = buttonList;
    // Levels 4, 5, 1, 2, 3 become 1, 2, 3, 4, 5. An empty list stays empty, and then no view is
    // made.
    std::ranges::rotate(buttons,
                        std::ranges::min_element(buttons, {}, [](const auto &each) { return each->LevelNum(); }));

    for (IEventModel *model : events->AllEvents()) {
        const auto *progression = dynamic_cast<IOnMapProgression *>(model);
        if (!progression)
            continue;
        for (const Ref<LevelButton> &button : buttons) {
            if (!progression->CanShowForLevel(button->LevelNum(), isLevelingUp) || !progression->MapView())
                continue;
            View *view = Instantiate(progression->MapView(), GetTransform());
            // A view without this interface is placed all the same, but learns neither its level
            // nor its event.
            if (auto *progressView = dynamic_cast<IMapProgressView *>(view))
                progressView->Initialize(button->LevelNum(), *model);
            levelButtonObjects.emplace_back(view);
            PutOnButton(*view, *button);
            // Such an event gets a single view, at the lowest level that accepts it, which is why
            // the order of the buttons matters.
            if (!progression->ShowAllIcons())
                break;
        }
    }
}

void IslandDefault::PlayProgressionEffects() {
    // Goes through a copy of the list, as an effect may refresh the map, which changes the list.
    for (const Ref<View> &view : std::vector(levelButtonObjects)) {
        if (auto *progressView = dynamic_cast<IMapProgressView *>(view.Get()))
            progressView->PlayProgressionEffects();
    }
}

void IslandDefault::RefreshProgressionRewards() {
    if (LevelProgression().IsSideContentActive() || isInLevel)
        return;
    CleanButtonObjects();
    CleanPetBox();
    PlaceProgressionRewards();
    PlaceNextPetBox(false, true);
}

void IslandDefault::CleanButtonObjects() {
    // The member is already empty while the views are disposed, so code that runs meanwhile
    // doesn't find them there.
    for (const Ref<View> &view : std::exchange(levelButtonObjects, {})) {
        if (view)
            view->Dispose();
    }
}

// --- The next pet ---

void IslandDefault::PlaceNextPetBox(bool petJustUnlocked, bool forceReset) {
    // On a page that is still loading, this is called again once the buttons are there.
    if (buttonList.empty())
        return;
    const ServiceRef<IPetAvatarManager> pets;
    auto *unlocks = pets ? pets->GetModule<IPetUnlockModule>() : nullptr;
    const int32_t unlocked = petJustUnlocked ? LevelProgression().UnlockedLevel() : UnlockedLevel();
    const IPetUnlockModule::UnlockData next =
        unlocks ? unlocks->NextPetUnlock(unlocked, forceReset) : IPetUnlockModule::UnlockData();
    // Also removes a box left from an earlier pet when the next one belongs to a level outside
    // this island's numbers.
    if (!next.IsValid() || std::ranges::count(LevelNumbers(), next.level) == 0)
        return CleanPetBox();

    // An existing box is kept and only moved to its new button.
    if (!petRewardViewClone)
        petRewardViewClone = Instantiate(unlocks->NextUnlockMapView(), GetTransform());
    if (const LevelButton *button = FindButton(next.level))
        PutOnButton(*petRewardViewClone, *button);
    else
        Console::Error("Could not get button for level " + ToText(next.level));
}

// Leaves the member null, so the next placement makes a new box. Without a box, nothing happens.
void IslandDefault::CleanPetBox() {
    if (const Ref<View> box = std::exchange(petRewardViewClone, nullptr))
        box->Dispose();
}

}
