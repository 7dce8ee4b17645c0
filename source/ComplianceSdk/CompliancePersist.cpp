/*
 * Keeps the compliance state as a JSON file and brings over the records of two older formats. The
 * constructor prepares the folder and runs both migrations, which write through the same Store
 * that later callers use; from then on Retrieve reads whatever the file holds. Store and Retrieve
 * turn standard exceptions into false and null, so callers learn of trouble only from the results
 * and the log.
 */
#include "ComplianceSdk/CompliancePersist.h"

#include "CommonSdk/Collections/StorageDictionary.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Hostside/Device/Folders.h"

namespace Kelvane::ComplianceSdk {

namespace {

CommonSdk::Logger &PersistLog() {
    return CommonSdk::LoggerManager::GetLogger("Kelvane.ComplianceSdk.CompliancePersist");
}

// Throws unless the text is a JSON object: otherwise it would be read as an empty state, which needs no age gate.
template <typename Record>
Record ParseRecord(std::string_view text) {
    Record record;
    CommonSdk::PopulateFromTree(Json::Parse(text).AsDictionary(), record);
    return record;
}

// The convert function both translates the record and stores it, and returns whether storing
// worked.
template <typename Record>
void MigrateFile(const std::filesystem::path &file, ICompliancePersist &persist,
                 bool (*convert)(ICompliancePersist &, const Record &)) {
    try {
        // The order protects the data: a missing file isn't read, and an old file is removed only
        // after its content has been stored. If storing fails, it is left for the next start.
        if (std::filesystem::exists(file) && convert(persist, ParseRecord<Record>(ReadFile(file))))
            std::filesystem::remove(file);
    } catch (const std::exception &) {
        // The file stays, and the next start tries to convert it again.
    }
}

}

CompliancePersist::CompliancePersist(const std::filesystem::path &storageDir,
                                     const std::filesystem::path &ageGateStorageDir,
                                     CommonSdk::IStorageDictionaryFactory &storageDictionaryFactory)
    : complianceStateFile(storageDir / "compliance.json") {
    std::error_code error;
    std::filesystem::create_directories(storageDir, error);
    // Not fatal: construction goes on, but Store returns false as long as the file can't be
    // written.
    if (error)
        PersistLog().Error("Could not create age state storage directory {0}: {1}", storageDir.string(),
                           error.message());
    // Each migration overwrites the state file, so if both old records exist, the age-gate record
    // wins because it comes last. Both call Store on this object, which needs complianceStateFile
    // to be set already.
    CoppaTransition::Migrate(*this, storageDictionaryFactory, std::nullopt);
    AgeGateTransition::Migrate(*this, ageGateStorageDir);
}

bool CompliancePersist::Store(const std::shared_ptr<ComplianceState> &state) {
    try {
        // Enum values are written as names, which makes those names part of the file format.
        WriteFile(complianceStateFile,
                  CommonSdk::ToJson(*state, CommonSdk::AdvancedFormatting::None, {.namesEnums = true}));
        return true;
    } catch (const std::exception &error) {
        PersistLog().Warn("Could not persist compliance state: {0}", error.what());
        return false;
    }
}

std::shared_ptr<ComplianceState> CompliancePersist::Retrieve() {
    try {
        // An absent file is no error: the result is null, without a log entry.
        if (std::filesystem::exists(complianceStateFile))
            return std::make_shared<ComplianceState>(ParseRecord<ComplianceState>(ReadFile(complianceStateFile)));
    } catch (const std::exception &error) {
        PersistLog().Warn("Could not retreive compliance state: {0}", error.what());
    }
    return nullptr;
}

void CompliancePersist::Clear() {
    std::error_code error;
    // Removing a file that doesn't exist sets no error, so clearing twice is fine.
    std::filesystem::remove(complianceStateFile, error);
    if (error)
        PersistLog().Warn("Could not delete compliance state: {0}", error.message());
}

void CoppaTransition::Migrate(ICompliancePersist &persist,
                              CommonSdk::IStorageDictionaryFactory &storageDictionaryFactory,
                              const std::optional<std::filesystem::path> &persistentDataPath) {
    const std::string nspace = "Kelvane.CoppaSdk.CoppaPersist";
    if (storageDictionaryFactory.Exists(nspace)) {
        // Becomes true only if a record was read but could not be stored. In that case the
        // dictionary is kept for another attempt; otherwise it is deleted.
        bool isNeeded = false;
        try {
            if (const std::optional<std::string> text = storageDictionaryFactory.Create(nspace)->TryGetValue("state"))
                isNeeded = !ConvertCoppaState(persist, ParseRecord<OldCoppaState>(*text));
        } catch (const Error &) {
            // An unreadable entry counts as missing.
        }
        if (!isNeeded)
            storageDictionaryFactory.Delete(nspace);
    }
    // Runs after the dictionary, so a record from the file replaces one that came from there.
    MigrateFile(persistentDataPath.value_or(Folders::PersistentData()) / "coppa/coppa.json", persist,
                &ConvertCoppaState);
}

bool CoppaTransition::ConvertCoppaState(ICompliancePersist &persist, const OldCoppaState &oldState) {
    const auto state = std::make_shared<ComplianceState>();
    state->coppaId = oldState.CoppaId;
    // UnderAge becomes Child and never Teen, since the old record knows just one age limit.
    // UnknownAge matches neither branch and leaves ageClass at its default.
    if (oldState.Type == OldCoppaType::UnderAge)
        state->ageClass = AgeClass::Child;
    else if (oldState.Type == OldCoppaType::OfAge)
        state->ageClass = AgeClass::Adult;
    return persist.Store(state);
}

void AgeGateTransition::Migrate(ICompliancePersist &persist, const std::filesystem::path &ageGateStorageDir) {
    MigrateFile(ageGateStorageDir / "age-state.json", persist, &Convert);
}

// The old file is already read as a ComplianceState, so a plain copy is all the conversion there
// is.
bool AgeGateTransition::Convert(ICompliancePersist &persist, const ComplianceState &oldState) {
    return persist.Store(std::make_shared<ComplianceState>(oldState));
}

void CoppaTransition::OldCoppaState::Describe(TypeDescription<OldCoppaState> type) {
    type.Field<&OldCoppaState::Type>("Type").Field<&OldCoppaState::CoppaId>("CoppaId");
}
DESCRIBED_ENUM(CoppaTransition::OldCoppaType, "Kelvane.ComplianceSdk.CoppaTransition.OldCoppaType",
               {"UnknownAge", CoppaTransition::OldCoppaType::UnknownAge},
               {"UnderAge", CoppaTransition::OldCoppaType::UnderAge}, {"OfAge", CoppaTransition::OldCoppaType::OfAge})

}
