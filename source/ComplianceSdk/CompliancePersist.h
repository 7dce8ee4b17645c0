#pragma once

#include "ComplianceSdk/ComplianceState.h"

#include <filesystem>

namespace Kelvane::CommonSdk {
class IStorageDictionaryFactory;
}

// Stores the compliance state between two runs.
namespace Kelvane::ComplianceSdk {

class ICompliancePersist {
public:
    virtual ~ICompliancePersist() = default;
    // Returns whether the state was written.
    virtual bool Store(const std::shared_ptr<ComplianceState> &state) = 0;
    // May be null.
    virtual std::shared_ptr<ComplianceState> Retrieve() = 0;
    virtual void Clear() = 0;
};

// Keeps the state in one JSON file. Failures are logged, and a damaged file counts as missing.
class CompliancePersist final : public ICompliancePersist {
public:
    // Also looks for a record left by either of two former libraries. If there is one, it replaces the stored state.
    CompliancePersist(const std::filesystem::path &storageDir, const std::filesystem::path &ageGateStorageDir,
                      CommonSdk::IStorageDictionaryFactory &storageDictionaryFactory);

    bool Store(const std::shared_ptr<ComplianceState> &state) override;
    std::shared_ptr<ComplianceState> Retrieve() override;
    void Clear() override;

private:
    const std::filesystem::path complianceStateFile;
};

class MemoryCompliancePersister final : public ICompliancePersist {
public:
    bool Store(const std::shared_ptr<ComplianceState> &state) override {
        stored = state;
        return true;
    }
    std::shared_ptr<ComplianceState> Retrieve() override { return stored; }
    void Clear() override { stored = nullptr; }

private:
    std::shared_ptr<ComplianceState> stored;
};

// Converts the record of the former under-age library: a storage dictionary or, from later versions, a file. Deletes
// the old record once the new one is stored. A file that can't be read stays.
struct CoppaTransition {
    enum class OldCoppaType : int32_t { UnknownAge, UnderAge, OfAge };
    struct OldCoppaState {
        static void Describe(TypeDescription<OldCoppaState> type);

        OldCoppaType Type = OldCoppaType::UnknownAge;
        std::optional<std::string> CoppaId;
    };

    static void Migrate(ICompliancePersist &persist, CommonSdk::IStorageDictionaryFactory &storageDictionaryFactory,
                        const std::optional<std::filesystem::path> &persistentDataPath);
    static bool ConvertCoppaState(ICompliancePersist &persist, const OldCoppaState &oldState);
};

// Converts the record of the former age-gate library.
struct AgeGateTransition {
    static void Migrate(ICompliancePersist &persist, const std::filesystem::path &ageGateStorageDir);
    static bool Convert(ICompliancePersist &persist, const ComplianceState &oldState);
};

}
