/*
 * Holds the player's age class and privacy choices in one shared state object and answers
 * permission questions from it. The constructor takes the state from the persister or builds a
 * first one. A new age class, from SetAge or from the platform through ShowAgeGate, goes through
 * InternalSetAgeClass, which updates the state, stores it and then raises the events. Callers get
 * the service's own object, not a copy, so they see later changes too.
 */
#include "ComplianceSdk/ComplianceService.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Platform/CountryCodeProvider.h"
#include "CommonSdk/Utils/TimeFunctions.h"
#include "ComplianceSdk/ComplianceInjector.h"
#include "Hostside/Scene/Patience.h"

namespace Kelvane::ComplianceSdk {

void ComplianceService::Init(const std::shared_ptr<ICompliancePersist> &customPersist) { Init(nullptr, customPersist); }

void ComplianceService::Init(const std::shared_ptr<ComplianceSettings> &settings,
                             const std::shared_ptr<ICompliancePersist> &customPersist) {
    CommonSdk::ScopedService::InitService<IComplianceService>(
        [&](const CommonSdk::ScopePtr &scope) { ComplianceInjector::Create(scope, customPersist, settings); });
}

std::shared_ptr<IComplianceService> ComplianceService::Service() {
    Init();
    return CommonSdk::ScopedService::GetService<IComplianceService>();
}

// The members are initialised in the order of their declaration: httpService and state read from
// parts, so parts must stay declared before them.
ComplianceService::ComplianceService(Collaborators collaborators)
    : parts(std::move(collaborators)), httpService(parts.httpService, {.namesEnums = true}),
      state(parts.persist->Retrieve()) {
    if (!state)
        state = FirstState();
    // The state passes permission questions back to the service. Describe doesn't list this link,
    // so it is set for a retrieved state as well; without it the state would answer Restricted.
    state->service = this;
}

std::shared_ptr<ComplianceSdk::ComplianceState> ComplianceService::FirstState() const {
    const auto first = std::make_shared<ComplianceSdk::ComplianceState>();
    first->deviceId = parts.deviceId;
    first->countryCode = parts.countryCodeProvider->CountryCode();
    parts.ageMapper->Init();
    // Elsewhere the action stays DoNothing, and MustAskForAge returns false.
    if (parts.ageMapper->ForCountry(*first->countryCode).AgeGate())
        first->action = AgeAction::ShowAgeGate;
    return first;
}

StatePtr ComplianceService::ComplianceState() {
    CheckOstrelFlapping();
    return state;
}

void ComplianceService::CheckOstrelFlapping() {
    // The exchange puts the current id into the state and returns the old one, so the state is
    // stored only if the two differ, and then with the new id.
    if (std::exchange(state->deviceId, parts.deviceId) != parts.deviceId)
        PersistState();
}

// Listeners are told even if storing fails, since the change already applies in memory.
void ComplianceService::PersistState() {
    Store();
    Raise(OnComplianceStateChanged, state);
}

// Writes the state, and tries again later if that fails: a player who has answered on a full disk, and made room on it,
// should not be asked again.
void ComplianceService::Store() {
    constexpr float pause = 30;
    // The flag is only touched after a failure. The first failure sets it and plans a retry;
    // further ones return here while that retry is pending, so there is one timer at most.
    if (parts.persist->Store(state) || std::exchange(isToBeStoredAgain, true))
        return;
    // The retry stores the state as it is by then, including later changes. The flag must be
    // cleared before Store, or a second failure would plan no further retry.
    Patience::CallAfter(pause, {this, [this] {
                                    isToBeStoredAgain = false;
                                    Store();
                                }});
}

void ComplianceService::SetIdentifier(IdentifierType type, const std::optional<std::string> &identifier) {
    if (!identifier || identifier->empty() || identifier == INVALID_UUID)
        identifiers.erase(type);
    else
        identifiers[type] = *identifier;
}

void ComplianceService::Reset() {
    if (state->ageClass != AgeClass::UnknownAge) {
        Log().Warn("Compliance SDK state was reset!");
        state->countryCode.reset();
        // Set whatever the country is, since MustAskForAge checks the region when it is called.
        state->action = AgeAction::ShowAgeGate;
        state->ageClass = state->previousAgeClass = state->pendingClassAge = AgeClass::UnknownAge;
        parts.persist->Clear();
    }
    state->complianceStatus.clear();
    Raise(OnComplianceStateChanged, state);
}

FuturePtr<bool> ComplianceService::ShowAgeGate() {
    // A pending class is applied before the platform is asked, so that the platform's answer is
    // compared with it and not with the outdated class.
    if (state->action == AgeAction::UpdateAge)
        InternalSetAgeClass(state->pendingClassAge, state->countryCode);
    CheckOstrelFlapping();
    const auto heed = WhileAlive([this](AgeClass platformClass) {
        // This relies on the order of the AgeClass values: reordering them changes which answers
        // replace the known class.
        if (platformClass > state->ageClass)
            InternalSetAgeClass(platformClass, state->countryCode);
    });
    // Completed by the platform's answer or by the timer, whichever comes first. Both call
    // stopWaiting in the end, so the future has to accept a second SetValue.
    const CommonSdk::SettableFuturePtr<> waited = parts.executor->CreateSettableFuture();
    const auto stopWaiting = [waited] { waited->SetValue(true); };
    // The platform may answer on another thread, so `heed` runs on the executor. A late answer counts, too.
    parts.platformAgeProvider->GetAgeClass()->Then(heed, true)->Finally(stopWaiting);
    Patience::CallAfter(Patience::Usual, stopWaiting);
    // Evaluated only after the wait: if the platform's class has been stored by then, the action
    // is DoNothing and the result is false.
    return waited->Then(WhileAlive([this](bool) { return MustAskForAge(); }));
}

// Depends on the current country: a player who travels to a country without an age gate is asked after his return.
bool ComplianceService::MustAskForAge() const {
    return state->action == AgeAction::ShowAgeGate && RegionOf(parts.countryCodeProvider->CountryCode()).AgeGate();
}

StatePtr ComplianceService::SetAge(int32_t age) {
    InternalSetAge(age);
    MarkReadPrivacyPolicy();
    return state;
}

// The limits are inclusive. With Teen at 13 and Adult at 18, an age of 18 gives Adult, 13 gives
// Teen and 12 gives Child. Without a Teen limit, everyone below the Adult limit is a Child.
static AgeClass ClassOfAge(int32_t age, const IAges &region) {
    if (!region.AgeGate())
        return AgeClass::UnknownAge;
    if (region.Adult() && age >= *region.Adult())
        return AgeClass::Adult;
    return region.Teen() && age >= *region.Teen() ? AgeClass::Teen : AgeClass::Child;
}

const IAges &ComplianceService::RegionOf(const std::string &country) const {
    parts.ageMapper->Init();
    return parts.ageMapper->ForCountry(country);
}

void ComplianceService::InternalSetAge(int32_t age) {
    if (age < 1)
        return;
    // Read once, so that the stored country is the one whose limits were applied.
    const std::string country = parts.countryCodeProvider->CountryCode();
    // Raised even if nothing has changed, as whoever has asked for the age waits for this.
    if (!InternalSetAgeClass(ClassOfAge(age, RegionOf(country)), country))
        Raise(OnAgeGateSelected, state);
}

// The country is taken by value because ShowAgeGate passes the state's own field, which is
// assigned below. If the class is the same, nothing changes, not even the action or the timestamp.
bool ComplianceService::InternalSetAgeClass(AgeClass newAgeClass, std::optional<std::string> countryCode) {
    if (newAgeClass == state->ageClass)
        return false;
    Log().Info("Age Gate state changed from {0} to {1}!", NameOf(state->ageClass), NameOf(newAgeClass));
    state->countryCode = std::move(countryCode);
    // From Teen to Adult, for example, previousAgeClass becomes Teen and ageClass Adult.
    state->previousAgeClass = std::exchange(state->ageClass, newAgeClass);
    state->pendingClassAge = AgeClass::UnknownAge;
    state->action = AgeAction::DoNothing;
    state->timestamp = parts.timeFunctions->CurrentTimeMillis();
    // Comes after all the assignments, as it writes the state and shows it to listeners.
    PersistState();
    Raise(OnAgeGateSelected, state);
    return true;
}

PermissionValue ComplianceService::PlayerPermission(PermissionName name, AgeClass ageClass) const {
    using enum PermissionValue;
    // A refused option restricts the permission only if the table says so for that option. The
    // default is Conditional, so an option without an entry takes nothing away. This comes before
    // the age class, so even an adult can be restricted.
    for (const auto &[option, value] : state->complianceStatus) {
        if (value != Permitted && parts.permissions->Check(name, option, Conditional) == Restricted)
            return Restricted;
    }
    return parts.permissions->Check(name, ageClass, Conditional);
}

bool ComplianceService::PlayerPermitted(PermissionName name) const {
    const auto permits = [&](AgeClass ageClass) {
        return PlayerPermission(name, ageClass) == PermissionValue::Permitted;
    };
    if (!state->UnderAge())
        return permits(AgeClass::Adult);
    // If the table restricts something for Teen but permits it for Child, a teen may still do it.
    // Conditional counts as no.
    return permits(state->ageClass) || permits(AgeClass::Child);
}

CommonSdk::Logger &ComplianceService::Log() {
    return CommonSdk::LoggerManager::GetLogger("Kelvane.ComplianceSdk.ComplianceService");
}

}
