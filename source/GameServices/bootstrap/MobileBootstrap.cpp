/*
 * Starts a client by synchronising its state with the backend, and raises Completed with the
 * outcome. Start looks for data saved under a legacy key, and RequireMigration then chooses
 * between the requests "sbs" for a migration and "dsu" otherwise. Both answers arrive in OnAnswer,
 * which picks out the state part and has ProcessResponse apply and save it. The flag is read again
 * there to tell the two answers apart, so it must not change while the request is under way.
 */
#include "GameServices/bootstrap/MobileBootstrap.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/connection/Connection.h"
#include "GameServices/data/Data.h"
#include "GameServices/di/Injector.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/state/DeviceStateManager.h"

namespace gs::bootstrap {

void MobileBootstrap::LegacyPersistenceRecovery::Recover(const std::string &, uint32_t, const Dictionary &blob) {
    // Data marked as "validated" needs no migration, so its social id isn't read either.
    if (Lenient<bool>(blob, "validated").value_or(false))
        return;
    RequireMigration = true;
    socialId = Lenient<std::string>(blob, "sid");
}

void MobileBootstrap::Start(di::Injector &injector) {
    dsm = dynamic_cast<state::DeviceStateManager *>(&injector.GetService<state::StateManager>());
    if (!dsm) {
        // Listeners of Completed hear of the failure before the exception leaves this function.
        OnCompleted(false);
        throw APIError("DeviceStateManager instance not available");
    }
    const auto key = data::Data::Opt<std::string>(injector.GetService<environment::Environment>().StartupInfo(),
                                                  "mobileBootstrap.legacyPersistenceKey",
                                                  "gs.state.BootstrappableDeviceStateManager");
    // Registering recovers the saved data, so the flag must not be read before this line.
    injector.GetService<persist::DeviceOnlyPersistence>().Register(legacyPersistenceRecovery, key)->Persist();
    if (legacyPersistenceRecovery.RequireMigration)
        PostLegacyRequest();
    else
        PostUpdate();
}

void MobileBootstrap::PostUpdate() {
    dsm->DisableStateRecovery();
    dsm->EvaluateStateDataSending();
    const Dictionary params = dsm->CreateReqParams();
    // If the device has synchronised before, this request only fetches the backend's changes. The next one sends the
    // device's own.
    if (!ValueAt(params, "v").IsNull()) {
        params.Set("u", nullptr);
        dsm->PostponeUpdate();
    }
    conn.Post("dsu", params, Delegate(this, &MobileBootstrap::OnAnswer));
}

void MobileBootstrap::PostLegacyRequest() {
    const Dictionary sm;
    if (legacyPersistenceRecovery.socialId)
        sm.Set("s", *legacyPersistenceRecovery.socialId);
    conn.Post("sbs", {{"sm", sm}}, Delegate(this, &MobileBootstrap::OnAnswer));
}

void MobileBootstrap::OnAnswer(const Dictionary &envelope) {
    const Dictionary answer = DictionaryAt(envelope, "params");
    const OptionalText error = Lenient<std::string>(envelope, "error");
    // A missing "s" counts as a failure. Here it is the success flag, while in PostLegacyRequest
    // "s" carries the social id.
    if (error || !Lenient<bool>(answer, "s").value_or(false)) {
        logger.Error("Bootstrapping error. err={0} data={1}", error.value_or(""), envelope);
        return OnCompleted(false);
    }
    const bool isLegacy = legacyPersistenceRecovery.RequireMigration;
    try {
        // A legacy answer wraps the state part in "sm", whereas the answer to "dsu" is the state
        // part itself.
        const Dictionary sm = isLegacy ? data::Data::Get<Dictionary>(envelope, "params.sm") : answer;
        if (isLegacy)
            dsm->SetSocialId(legacyPersistenceRecovery.socialId);
        ProcessResponse(sm);
    } catch (...) {
        logger.Error(isLegacy ? "Error bootstrapping with legacy DSU" : "Error bootstrapping with DSU",
                     std::current_exception());
        return OnCompleted(false);
    }
    // This stays outside the try block, so that an exception from a listener can't raise Completed
    // a second time with a failure.
    OnCompleted(true);
}

void MobileBootstrap::ProcessResponse(const Dictionary &sm) {
    // If the backend sends a whole state, that replaces what was played since the last start. A delta is applied on top
    // of what was played.
    if (sm.Has("u") && (sm["u"].IsDictionary() || legacyPersistenceRecovery.RequireMigration))
        dsm->SetStateToBaseState();
    // The order matters: the reset above would undo the answer if it came later, and the flush
    // below has to save the state with the answer applied.
    dsm->ProcessResponse(sm, false);
    dsm->PersistenceFlush(true);
}

void MobileBootstrap::Describe(TypeDescription<MobileBootstrap> type) { type.Constructor<connection::Connection &>(); }
DESCRIBED_TYPE(MobileBootstrap, "gs.bootstrap.MobileBootstrap")

}
