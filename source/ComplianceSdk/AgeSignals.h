#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

// What the phone can tell of its owner's age. The constants that end in "Class" name the native classes that implement
// these interfaces.
namespace Kelvane::ComplianceSdk {

struct AgeSignalsAccessResult {
    static constexpr int32_t StatusShared = 1;
    static constexpr int32_t StatusNotShared = 2;
    static constexpr int32_t StatusVerificationRequired = 3;

    std::optional<int32_t> ageSignalsStatus;
};

struct AgeSignalsResult {
    std::optional<int32_t> ageLower;
    std::optional<int32_t> ageUpper;
    std::optional<int32_t> ageRangeSource;
};

// Each request calls one of its two listeners, in any thread.
class IAgeSignalsManager {
public:
    template <typename Result>
    using OnSuccessListener = std::function<void(const Result &result)>;
    using OnFailureListener = std::function<void(const std::optional<std::string> &message)>;

    virtual ~IAgeSignalsManager() = default;
    virtual void requestAgeSignalsAccess(OnSuccessListener<AgeSignalsAccessResult> onSuccess,
                                         OnFailureListener onFailure) = 0;
    virtual void checkAgeSignals(OnSuccessListener<AgeSignalsResult> onSuccess, OnFailureListener onFailure) = 0;
};

class IAgeSignalsManagerFactory {
public:
    static constexpr std::string_view AgeSignalsManagerFactoryClass =
        "com.google.android.play.agesignals.AgeSignalsManagerFactory";

    virtual ~IAgeSignalsManagerFactory() = default;
    virtual std::shared_ptr<IAgeSignalsManager> create() = 0;
};

// For tests: gives the answers that it is told to.
class IFakeAgeSignalsManager : public IAgeSignalsManager {
public:
    static constexpr std::string_view FakeAgeSignalsManagerClass =
        "com.google.android.play.agesignals.testing.FakeAgeSignalsManager";

    virtual void setNextAgeSignalsAccessResult(const AgeSignalsAccessResult &result) = 0;
    virtual void setNextAgeSignalsResult(const AgeSignalsResult &result) = 0;
};

}
