#pragma once

#include "CommonSdk/Http/JsonHttpService.h"
#include "ComplianceSdk/IComplianceService.h"

namespace Kelvane::CommonSdk {
class ICountryCodeProvider;
class ITimeFunctions;
class Logger;
}

namespace Kelvane::ComplianceSdk {

class ComplianceSettings;
class IAgeMapper;
class IAges;
class ICompliancePersist;
class IPermissions;
class IPlatformAgeProvider;

// The client of the compliance service. Age and permissions are in ComplianceService.cpp, what it asks of the backend
// in ComplianceRequests.cpp.
class ComplianceService final : public Target,
                                public IComplianceService,
                                public std::enable_shared_from_this<ComplianceService> {
public:
    static constexpr std::string_view INVALID_UUID = "00000000-0000-0000-0000-000000000000";

    struct Collaborators {
        std::shared_ptr<CommonSdk::IExecutor> executor;
        std::shared_ptr<ICompliancePersist> persist;
        std::shared_ptr<IAgeMapper> ageMapper;
        std::shared_ptr<const CommonSdk::ITimeFunctions> timeFunctions;
        std::shared_ptr<CommonSdk::ICountryCodeProvider> countryCodeProvider;
        std::shared_ptr<CommonSdk::IHttpService> httpService;
        std::shared_ptr<IPermissions> permissions;
        Uri serviceUrl;
        std::optional<std::string> deviceId;
        std::string analyticsGameName;
        std::shared_ptr<IPlatformAgeProvider> platformAgeProvider;
    };

    // Without a customPersist, the state is kept in a file.
    static void Init(const std::shared_ptr<ICompliancePersist> &customPersist = nullptr);
    static void Init(const std::shared_ptr<ComplianceSettings> &settings,
                     const std::shared_ptr<ICompliancePersist> &customPersist);
    // Can be called without Init.
    static std::shared_ptr<IComplianceService> Service();

    explicit ComplianceService(Collaborators collaborators);

    StatePtr ComplianceState() override;
    FuturePtr<bool> ShowAgeGate() override;
    StatePtr SetAge(int32_t age) override;
    void SetIdentifier(IdentifierType type, const std::optional<std::string> &identifier) override;
    void Reset() override;

    FuturePtr<StatePtr> RefreshComplianceStatus() override;
    FuturePtr<StatePtr> SetComplianceStatus(ComplianceOption option, ComplianceStatus status) override;
    FuturePtr<int64_t> GetServerUtcEpochTime() override;
    FuturePtr<std::vector<Dictionary>> GetGeolocationRestrictions() override;
    FuturePtr<PrivacyPolicyStatus> GetPrivacyPolicyStatus() override;
    FuturePtr<PrivacyPolicyStatus> MarkReadPrivacyPolicy() override;

    // The permission for an age class, by default the player's own. Restricted if the player has opted out of an option
    // that it needs.
    PermissionValue PlayerPermission(PermissionName name) const { return PlayerPermission(name, state->ageClass); }
    PermissionValue PlayerPermission(PermissionName name, AgeClass ageClass) const;
    // Whether the player may do this. A teen may also do what a child may.
    bool PlayerPermitted(PermissionName name) const;

private:
    struct IdentifierData;
    struct ServiceRequestData;
    struct PutServiceRequestData;
    struct ServiceResponseData;
    struct ServiceTimeResponseData;
    struct GeolocationRestrictionsResponseData;

    std::shared_ptr<ComplianceSdk::ComplianceState> FirstState() const;
    bool MustAskForAge() const;
    const IAges &RegionOf(const std::string &country) const;
    void InternalSetAge(int32_t age);
    // Returns false if the class is the same as before.
    bool InternalSetAgeClass(AgeClass newAgeClass, std::optional<std::string> countryCode);
    void CheckOstrelFlapping();
    void PersistState();
    void Store();

    IdentifierData PrimaryIdentifier() const;
    Uri AddressOfPlayer(const std::vector<std::optional<std::string>> &path) const;
    template <typename Body>
    FuturePtr<StatePtr> DoComplianceStatusServiceRequest(CommonSdk::HttpRequestMethod method, Body body);
    FuturePtr<PrivacyPolicyStatus> DoPrivacyPolicyRequest(CommonSdk::HttpRequestMethod method);
    void MergeOptions(const std::map<ComplianceOption, bool> &options);
    void PersistPrivacyPolicyStatus(const PrivacyPolicyStatus &status);

    // Returns a function that runs the continuation, or throws a FutureCancelledException if the service no longer
    // exists.
    template <typename F>
    auto WhileAlive(F continuation) {
        return [weak = weak_from_this(), continuation = std::move(continuation)](const auto &value) {
            const std::shared_ptr<ComplianceService> self = weak.lock();
            if (!self)
                throw CommonSdk::FutureCancelledException();
            return continuation(value);
        };
    }
    static CommonSdk::Logger &Log();

    const Collaborators parts;
    CommonSdk::JsonHttpService httpService;
    std::shared_ptr<ComplianceSdk::ComplianceState> state;
    bool isToBeStoredAgain = false;
    std::map<IdentifierType, std::string> identifiers;
    std::optional<std::vector<Dictionary>> geolocationRestrictions;
};

}
