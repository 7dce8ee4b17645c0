/*
 * Switches on a modification for a device group through the level editor's manager, in the
 * production environment, and holds the tour until that update is done.
 */
#include "Application/Tours/Tour.h"
#include "LevelEditor/LiveOps/PexlarTavroManager.h"

namespace Tarrowby {

namespace {

void ActivateForGroup(Tour &tour, const TourArguments &with) {
    using namespace LevelEditor;
    PexlarDeviceGroupMarking marking;
    marking.enabled = true;
    marking.activateMods.emplace_back(with.Text(0));
    const auto manager = PexlarTavroManager::For(PexlarTavroManager::EnvironmentType::Production);
    const ResultFuture update = manager->UpdateDeviceGroupMarkings(marking, with.Text(1));
    tour.WaitUntil([&] { return Unless(update->IsDone(), "The marking isn't done"); });
    // The result is read only after the wait has seen the update done. An error in it fails the
    // step with the manager's own message.
    if (const PexlarError result = update->Value(); !result.NoError())
        throw TourFailure(result.ErrorMessage(true));
}

const TourVocabulary administrationWords("Live operations",
                                         {{"activate the modification NAME for the device group GROUP",
                                           "waits until the running game has got it, or can't be asked any more",
                                           ActivateForGroup}},
                                         {});

}

}
