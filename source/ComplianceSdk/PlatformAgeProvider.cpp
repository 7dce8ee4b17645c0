/*
 * Turns the phone's age signals into an age class through a chain of callbacks that share one
 * future. GetAgeClass asks for access, AccessSuccessListener then requests the signals, and
 * AgeSignalsSuccessListener completes the future. A refusal, a reported failure or a caught
 * exception completes it with UnknownAge instead.
 */
#include "ComplianceSdk/PlatformAgeProvider.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Types.h"

namespace Kelvane::ComplianceSdk {

namespace {

using AgeFuture = CommonSdk::SettableFuturePtr<AgeClass>;

template <typename Native>
std::shared_ptr<Native> CreateNative(std::string_view className) {
    const Type *native = Type::Find(className);
    if (!native)
        throw InvalidOperationError("The phone lacks the class " + std::string(className));
    return native->Create<Native>();
}

struct AgeSignalsFailureListener {
    void operator()(const std::optional<std::string> &message) const {
        CommonSdk::LoggerManager::GetLogger("Kelvane.ComplianceSdk.GooglePlatformAgeProvider")
            .Warn("Failed to resolve age class. Error: {0}", message.value_or("unknown error"));
        // A failure becomes an ordinary answer, so that whoever waits for the future can go on.
        future->SetValue(AgeClass::UnknownAge);
    }

    AgeFuture future;
};

// Only the lower bound counts: 18 gives Adult, while 13 gives Child, even though the player may be
// a teen.
AgeClass ToAgeClass(const AgeSignalsResult &result) {
    if (!result.ageLower)
        return AgeClass::UnknownAge;
    return *result.ageLower < GooglePlatformAgeProvider::AdultAge ? AgeClass::Child : AgeClass::Adult;
}

struct AgeSignalsSuccessListener {
    void operator()(const AgeSignalsResult &result) const { future->SetValue(ToAgeClass(result)); }

    AgeFuture future;
};

struct AccessSuccessListener {
    void operator()(const AgeSignalsAccessResult &result) const {
        // The manager is given this listener, so a strong pointer back to it could keep both
        // alive.
        const std::shared_ptr<IAgeSignalsManager> asked = manager.lock();
        if (!asked || result.ageSignalsStatus != AgeSignalsAccessResult::StatusShared)
            return future->SetValue(AgeClass::UnknownAge);
        // This may run after GetAgeClass has returned, when the catch there no longer helps.
        try {
            asked->checkAgeSignals(AgeSignalsSuccessListener{future}, AgeSignalsFailureListener{future});
        } catch (const std::exception &error) {
            AgeSignalsFailureListener{future}(error.what());
        }
    }

    std::weak_ptr<IAgeSignalsManager> manager;
    AgeFuture future;
};

}

std::shared_ptr<IFakeAgeSignalsManager> AndroidFakeAgeSignalsSimulations::CreateFakeManager() {
    return CreateNative<IFakeAgeSignalsManager>(IFakeAgeSignalsManager::FakeAgeSignalsManagerClass);
}

void AndroidFakeAgeSignalsSimulations::QueueFakeResults(IFakeAgeSignalsManager &fakeManager) const {
    fakeManager.setNextAgeSignalsAccessResult({AgeSignalsStatus});
    fakeManager.setNextAgeSignalsResult({AgeLower, AgeUpper, AgeRangeSource});
}

CommonSdk::FuturePtr<AgeClass> GooglePlatformAgeProvider::GetAgeClass() {
    const AgeFuture future = executor->CreateSettableFuture<AgeClass>();
    try {
        // The cast holds because Manager creates a fake whenever simulations are set, and they are
        // const. The results are queued anew for each request, before it is made.
        if (simulations)
            simulations->QueueFakeResults(static_cast<IFakeAgeSignalsManager &>(*Manager()));
        Manager()->requestAgeSignalsAccess(AccessSuccessListener{Manager(), future}, AgeSignalsFailureListener{future});
    } catch (const std::exception &error) {
        AgeSignalsFailureListener{future}(error.what());
    }
    return future;
}

// Created on first use, within the try block of GetAgeClass. If that throws, manager stays null
// and the next call tries again. The member keeps the manager alive, as the access listener holds
// only a weak pointer.
const std::shared_ptr<IAgeSignalsManager> &GooglePlatformAgeProvider::Manager() {
    using Factory = IAgeSignalsManagerFactory;
    if (!manager)
        manager = simulations ? AndroidFakeAgeSignalsSimulations::CreateFakeManager()
                              : CreateNative<Factory>(Factory::AgeSignalsManagerFactoryClass)->create();
    return manager;
}

}
