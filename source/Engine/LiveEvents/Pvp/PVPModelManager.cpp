/*
 * Reacts to the controller's events on the bus by creating, removing and rewarding the models of
 * competitions. Creation starts from a finished listing, from an arrived group, or from the moment
 * the servers' time becomes known. These paths apply different validators but meet in
 * CreateAndAddInstance, which hands back an existing model, so running them repeatedly makes no
 * duplicates. They need the controller, which is null until PVPControllerInitialized has been
 * handled.
 */
#include "Engine/LiveEvents/Pvp/PVPModelManager.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/ChosenServiceInstaller.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/LastHeardTime.h"

namespace Norvex {

PVPModelManager::PVPModelManager(const PvpModelManagerData &data) : data(data) {
    EventService &bus = *Services::Event();
    bus.AddEventHandler<PVPControllerGetGroupComplete>(this, &PVPModelManager::OnPVPGetGroupComplete);
    bus.AddEventHandler<PVPEventRemoved>(this, &PVPModelManager::OnPVPEventRemoved);
    bus.AddEventHandler<PVPControllerInitialized>(this, &PVPModelManager::OnPVPControllerInitialized);
    bus.AddEventHandler<PVPControllerCheckComplete>(this, &PVPModelManager::OnPVPControllerCheckComplete);
    bus.AddEventHandler<PVPClaimedIntermediateReward>(this, &PVPModelManager::OnPVPClaimedIntermediateReward);
    bus.AddEventHandler<PVPClaimedFinalReward>(this, &PVPModelManager::OnPVPClaimedFinalReward);
    ServersTime::BecameKnown().Add(Delegate(this, &PVPModelManager::OnTimeKnown));
}

// The pointer is stored before Check, because the handler of the answer returns early while there
// is no controller.
void PVPModelManager::OnPVPControllerInitialized(PVPControllerInitialized &event) {
    pvpController = event.PvpController;
    pvpController->Check();
}

void PVPModelManager::OnPVPControllerCheckComplete() {
    AbstractPvpCreateModelValidator *validator = data.PvpControllerCheckCompleteValidator.Get();
    if (!pvpController || !validator)
        return;
    // The loop runs over a copy of the map: each new model dispatches PVPModelAdded, and a handler
    // that changes the controller's events must not disturb the iteration.
    for (const auto &[id, event] : IPVPController::EventMap(pvpController->Events()))
        if (validator->IsValid(id, event.get()))
            CreateAndAddInstance(id, *event);
}

// The event must not be null if there is no validator or the validator accepts it, since it is
// dereferenced then.
void PVPModelManager::CreateForGroup(const std::string &eventId, const IPVPEvent *event) {
    AbstractPvpCreateModelValidator *validator = data.PvpControllerGetGroupCompleteValidator.Get();
    if (!validator || validator->IsValid(eventId, event))
        CreateAndAddInstance(eventId, *event);
}

void PVPModelManager::OnPVPGetGroupComplete(PVPControllerGetGroupComplete &event) {
    CreateForGroup(event.EventId, event.PvpEvent);
}

// Repeats both paths, since a listing or a group may have come too early for CreateAndAddInstance
// to accept it. The second loop covers groups that the controller already holds, for which no
// further PVPControllerGetGroupComplete need come.
void PVPModelManager::OnTimeKnown(TimeSpan) {
    OnPVPControllerCheckComplete();
    if (!pvpController)
        return;
    for (const auto &[id, event] : IPVPController::EventMap(pvpController->Events()))
        if (pvpController->GetGroup(id))
            CreateForGroup(id, event.get());
}

void PVPModelManager::OnPVPEventRemoved(PVPEventRemoved &event) { RemoveInstance(event.Key); }

// Rewards find their model by the competition's id. Without a model, nothing is granted here.
void PVPModelManager::OnPVPClaimedIntermediateReward(PVPClaimedIntermediateReward &event) {
    if (const Model model = Find(event.EventId))
        model->GrantIntermediateRewards(event.Rewards);
}

void PVPModelManager::OnPVPClaimedFinalReward(PVPClaimedFinalReward &event) {
    if (const Model model = Find(event.EventId))
        model->GrantFinalReward(event.Reward, event.AckReward, event.Testing);
}

// --- Models ---

PVPModelManager::Model PVPModelManager::Find(std::string_view key) const {
    // Compares keys one by one, so a view is enough and no string is built. The cast also gives
    // null if the model under this key is of an unrelated class.
    const auto found = std::ranges::find(Models(), key, &ModelMap::value_type::first);
    return found == Models().end() ? nullptr : std::dynamic_pointer_cast<AbstractPVPModel>(found->second);
}

PVPModelManager::Model PVPModelManager::CreateAndAddInstance(const std::string &key, const IPVPEvent &pvpEvent) {
    try {
        // With an EndAssignmentTime of 5000, a call at 4999 returns null and one at 5000 goes on.
        // A later listing, group or time event has to try again.
        if (!pvpController || LastHeardTime::Now() < pvpEvent.EndAssignmentTime())
            return nullptr;
        if (Model present = Find(key))
            return present;
        Model instance = CreateInstance(key, pvpEvent.ClassName());
        if (instance) {
            // The model is registered before the event goes out, so that handlers can already find
            // it by its key.
            SetModel(key, instance);
            Services::Event()->Dispatch(PVPModelAdded(instance.get()));
        }
        return instance;
    } catch (...) {
        // Catching here keeps one failing competition from ending the caller's loop over the
        // others.
        CaughtExceptionLogger::Error<PVPModelManager>();
        return nullptr;
    }
}

// The first template whose class name equals className wins, so a second template of the same
// class is never reached. Empty entries in the list are skipped.
PVPModelManager::Model PVPModelManager::CreateInstance(const std::string &key, const std::string &className) {
    for (const Ref<AbstractPVPModel> &model : data.ModelInstanceTemplates) {
        if (!model || Type::OfObject(*model).Name() != className)
            continue;
        // Several competitions can name the same class, so each gets its own copy and the template
        // stays unchanged. Initialize runs before the model is registered, so Find doesn't return
        // it yet during that call.
        Model instance = CopyOf(*model);
        instance->Initialize(key, *pvpController, *this);
        return instance;
    }
    Services::GetLogger<PVPModelManager>().Warn("Class mapping not found for {0}", className);
    return nullptr;
}

// An unknown key sends no event. The local pointer keeps the model alive after RemoveModel, so
// that handlers of PVPModelRemoved can still use it.
void PVPModelManager::RemoveInstance(const std::string &key) {
    const Model model = Find(key);
    if (!model)
        return;
    RemoveModel(key);
    Services::Event()->Dispatch(PVPModelRemoved(model.get()));
    // The model may have caused its own removal, so it lives until the end of the frame.
    Services::Async()->AtEndOfFrame([model] {});
}

class PVPModelManagerInstaller final : public ChosenServiceInstaller<IPVPModelManager> {
public:
    static void Describe(TypeDescription<PVPModelManagerInstaller> type) {
        using Self = PVPModelManagerInstaller;
        type.Base<ChosenServiceInstaller<IPVPModelManager>>()
            .Fields<&Self::modelInstanceTemplates, &Self::pvpControllerCheckCompleteValidator,
                    &Self::pvpControllerGetGroupCompleteValidator>();
    }

private:
    // Packs the three described fields into the object that the constructor of PVPModelManager
    // takes.
    void SetConfigurationObject() override {
        Services().SetServiceConfigurationObject<IPVPModelManager>(
            std::make_shared<PvpModelManagerData>(PvpModelManagerData{
                modelInstanceTemplates, pvpControllerCheckCompleteValidator, pvpControllerGetGroupCompleteValidator}));
    }

    std::vector<Ref<AbstractPVPModel>> modelInstanceTemplates;
    Ref<AbstractPvpCreateModelValidator> pvpControllerCheckCompleteValidator;
    Ref<AbstractPvpCreateModelValidator> pvpControllerGetGroupCompleteValidator;
};
DESCRIBED_TYPE(PVPModelManagerInstaller, "Norvex.PVPModelManagerInstaller")

void PVPModelManager::Describe(TypeDescription<PVPModelManager> type) {
    // The constructor's parameter, this attribute and the object registered by the installer must
    // all have the same type.
    type.Interface<IPVPModelManager>().Constructor<const PvpModelManagerData &>().Mark(
        ServiceConfigurationAttribute::Of<PvpModelManagerData>());
}
DESCRIBED_TYPE(PVPModelManager, "Norvex.PVPModelManager")

}
