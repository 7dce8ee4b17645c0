/*
 * Runs the quest checks and then goes through the event models, letting the IEventTracking
 * component of each one record progress. The base class owns the loop and the error handling, and
 * asks the virtual Counts about a model before tracking it, so a subclass can narrow the set
 * without touching the order. The quest checks come first, so that Counts judges a quest by the
 * state they leave it in.
 */
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/IEventTraits.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Launch/ChosenServiceInstaller.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

using namespace Norvex;

// Updates the quests. Then each event's tracking component counts what the player has just done, such as winning a
// level.
class EventTrackingController : public IEventTrackingController {
public:
    void TrackProgress() override {
        try {
            Services::Client()->QuestManager().RunChecks();
        } catch (...) {
            // A failure in the quest checks is logged and goes no further, so the events below are
            // still tracked.
            CaughtExceptionLogger::Error<EventTrackingController>();
        }
        RunProgressionTracking();
    }

    static void Describe(TypeDescription<EventTrackingController> type) {
        type.Interface<IEventTrackingController>().Constructor<>();
    }

protected:
    virtual bool Counts(const IEventModel &) const { return true; }

private:
    void RunProgressionTracking() const {
        const ServiceRef<IEventModelManager> events;
        // Without a manager service the ref tests false, and the static Events() supplies the
        // models instead.
        for (IEventModel *model : events ? events->AllEvents() : IEventModelManager::Events())
            Track(*model);
    }
    // An event that fails must not keep the others, and the player, from going on.
    void Track(IEventModel &model) const {
        try {
            // A model without a tracking component is skipped before Counts is asked.
            if (auto *tracking = model.GetComponent<IEventTracking>(); tracking && Counts(model))
                tracking->Progress(model);
        } catch (...) {
            CaughtExceptionLogger::Error<EventTrackingController>();
        }
    }
};
DESCRIBED_TYPE(EventTrackingController, "Tarrowby.EventTrackingController")

// Tracks events that are an IProgressEvent, except quests that haven't begun yet.
class TbEventTrackingController final : public EventTrackingController {
public:
    static void Describe(TypeDescription<TbEventTrackingController> type) {
        type.Base<EventTrackingController>().Constructor<>();
    }

private:
    bool Counts(const IEventModel &model) const override {
        const auto *quest = dynamic_cast<const IQuestModel *>(&model);
        // Relies on the order of the QuestModelState values: InProgress and those after it pass,
        // those before it don't. A model that is no quest passes this half, but must still be an
        // IProgressEvent.
        return (!quest || quest->State() >= QuestModelState::InProgress) &&
               dynamic_cast<const IProgressEvent *>(&model);
    }
};
DESCRIBED_TYPE(TbEventTrackingController, "Tarrowby.TbEventTrackingController")

class EventTrackingControllerInstaller final : public ChosenServiceInstaller<IEventTrackingController> {
public:
    static void Describe(TypeDescription<EventTrackingControllerInstaller> type) {
        type.Base<ChosenServiceInstaller<IEventTrackingController>>();
    }
};
DESCRIBED_TYPE(EventTrackingControllerInstaller, "Tarrowby.EventTrackingControllerInstaller")

}
