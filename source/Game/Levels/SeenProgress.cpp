/*
 * Goes through the live events and then the achievements, and has those that are an IProgressEvent
 * refresh their last progress. Either group is skipped if its manager isn't there.
 */
#include "Game/Levels/SeenProgress.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/EventKit/IEventTraits.h"
#include "Game/UI/Sequences/UnaskedPopups.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/LiveEvents/IEventModelManager.h"

namespace Tarrowby {

void RefreshLastProgress() {
    const auto popups = FindService<UnaskedPopups>();
    if (const Norvex::ServiceRef<Norvex::IEventModelManager> events; events) {
        for (Norvex::IEventModel *model : events->AllEvents()) {
            auto *event = dynamic_cast<IProgressEvent *>(model);
            // The cast gives null for events without progress. If there is no UnaskedPopups, no
            // event counts as waiting, so none is held back.
            if (event && !(popups && popups->waitingMilestones.contains(model->Id())))
                event->RefreshLastProgress();
        }
    }
    if (const Norvex::ServiceRef<IAchievementModelManager> achievements; achievements) {
        for (IProgressEvent *event : achievements->GetByType<IProgressEvent>())
            event->RefreshLastProgress();
    }
}

}
