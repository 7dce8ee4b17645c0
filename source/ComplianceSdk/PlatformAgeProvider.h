#pragma once

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "ComplianceSdk/AgeClass.h"
#include "ComplianceSdk/AgeSignals.h"

namespace Kelvane::ComplianceSdk {

// Finds out the player's age class from the platform. The future never fails, and may be completed by any thread.
class IPlatformAgeProvider {
public:
    virtual ~IPlatformAgeProvider() = default;
    virtual CommonSdk::FuturePtr<AgeClass> GetAgeClass() = 0;
};

// For tests: sets what the platform answers.
struct AndroidFakeAgeSignalsSimulations {
    static std::shared_ptr<IFakeAgeSignalsManager> CreateFakeManager();
    void QueueFakeResults(IFakeAgeSignalsManager &fakeManager) const;

    int32_t AgeSignalsStatus = AgeSignalsAccessResult::StatusShared;
    std::optional<int32_t> AgeLower = 18;
    std::optional<int32_t> AgeUpper;
    std::optional<int32_t> AgeRangeSource;
};

// Asks for access to the phone's age signals, and then reads them. They tell adults from children, but don't show who
// is a teen.
class GooglePlatformAgeProvider final : public IPlatformAgeProvider {
public:
    static constexpr int32_t AdultAge = 18;

    GooglePlatformAgeProvider(std::shared_ptr<CommonSdk::IExecutor> executor,
                              std::optional<AndroidFakeAgeSignalsSimulations> simulations)
        : executor(std::move(executor)), simulations(simulations) {}

    CommonSdk::FuturePtr<AgeClass> GetAgeClass() override;

private:
    const std::shared_ptr<IAgeSignalsManager> &Manager();

    const std::shared_ptr<CommonSdk::IExecutor> executor;
    const std::optional<AndroidFakeAgeSignalsSimulations> simulations;
    std::shared_ptr<IAgeSignalsManager> manager;
};

class NullPlatformAgeProvider final : public IPlatformAgeProvider {
public:
    explicit NullPlatformAgeProvider(std::shared_ptr<CommonSdk::IExecutor> executor) : executor(std::move(executor)) {}

    CommonSdk::FuturePtr<AgeClass> GetAgeClass() override { return CompletedFuture(*executor, AgeClass::UnknownAge); }

private:
    const std::shared_ptr<CommonSdk::IExecutor> executor;
};

}
