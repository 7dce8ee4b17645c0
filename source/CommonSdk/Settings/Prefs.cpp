#include "CommonSdk/Settings/Prefs.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Kelvane::CommonSdk {

static constinit ProcessWide<std::optional<Dictionary>> prefsDocument;

static std::string PrefsFileOf(std::string_view key) {
    return Format("{0}/{1}.json", KelvanePrefs::ResourceFolder, key);
}

// --- Reading entries ---

bool KelvanePrefs::ResourceContractResolver(const Field &field) {
    if (field.marks.Find<JsonIgnore>())
        return false;
    return field.marks.Find<ResourceAttribute>() || !field.declarer->DerivesFrom(Type::Of<PrefsRecord>());
}

void KelvanePrefs::UseDocument(const Dictionary &document) { prefsDocument.Get() = document; }

std::optional<Value> KelvanePrefs::GetEntry(std::string_view key) {
    const std::optional<Dictionary> &document = prefsDocument.Get();
    const Value *entry = document ? document->Find(key) : nullptr;
    return entry ? std::optional(*entry) : std::nullopt;
}

std::optional<std::string> KelvanePrefs::GetText(std::string_view key) {
    if (!prefsDocument.Get())
        return ContentLoader::Current().LoadText(PrefsFileOf(key));
    Value reached = *prefsDocument.Get();
    for (const std::string &step : Split(key, '.')) {
        const Value *next = reached.IsDictionary() ? reached.AsDictionary().Find(step) : nullptr;
        if (!next)
            return std::nullopt;
        reached = *next;
    }
    return Json::Stringify(reached);
}

// --- Records ---

void PrefsRecord::Load() {
    SetDefaults();
    const std::optional<std::string> text = KelvanePrefs::GetText(prefsKey);
    if (!text)
        return;
    try {
        const Place fields = Fields();
        Detail::ReadRecord(*fields.type, fields.address, Json::Parse(*text));
    } catch (const Error &error) {
        SetDefaults();
        if (std::exchange(reportedText, text) != text)
            LoggerManager::GetLogger("Kelvane.CommonSdk.Editor.KelvanePrefs")
                .Error(std::current_exception(),
                       "The defaults hold in place of " + PrefsFileOf(prefsKey) + ": " + error.Message());
    }
}

void PrefsRecord::Save() {
    PreSave.Raise();
    std::exception_ptr failure;
    try {
        if (!std::exchange(inSave, true) && Validate()) {
            DoSave();
            Load();
        }
    } catch (...) {
        failure = std::current_exception();
    }
    inSave = false;
    PostSave.Raise();
    if (failure)
        std::rethrow_exception(failure);
}

bool PrefsRecord::HasResources() const {
    bool hasAny = false;
    const_cast<PrefsRecord *>(this)->Fields().Object().Class().ForEachField(
        [&](const Field &field) { hasAny |= field.marks.Find<ResourceAttribute>() != nullptr; });
    return hasAny;
}

}
