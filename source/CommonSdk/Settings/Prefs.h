#pragma once

#include "CommonSdk/Utils/JsonExtensions.h"
#include "CommonSdk/Utils/SharedSignal.h"
#include "Foundation/ProcessState.h"

#include <memory>

namespace Kelvane::CommonSdk {

// Marks a field of a preference record that goes into the game's content. The others concern only tools.
struct ResourceAttribute {};

// Finds the text of a preference record by its key: in the game, the file content/kv-settings/KEY.json. The game never
// writes these files.
class KelvanePrefs {
public:
    static constexpr std::string_view ResourceFolder = "kv-settings";
    // Where tools keep things, below their project's folder.
    static constexpr std::string_view PrefPath = "ProjectSettings/KelvaneSdkConfiguration.json";
    static constexpr std::string_view LegacyPrefPath = "Assets/Plugins/Kelvane/.prefs.json";
    static constexpr std::string_view ResourcesPrefPath = "Assets/Plugins/Kelvane/Resources/kv-settings";

    // Of a preference record only the fields with a ResourceAttribute, of what those hold all.
    static bool ResourceContractResolver(const Field &field);
    // How a record is written for the game's content.
    static constexpr JsonSettings SerializerSettings{true, true, &ResourceContractResolver};

    // For a tool, which has all records in one document. From here on keys are paths in it: "auth.facebook".
    static void UseDocument(const Dictionary &document);
    // An entry at the top of that document; none without either.
    static std::optional<Value> GetEntry(std::string_view key);

    static std::optional<std::string> GetText(std::string_view key);
    // The empty value where there is no text. One that doesn't fit is a FormatError.
    template <typename T>
    static T Get(std::string_view key) {
        const std::optional<std::string> text = GetText(key);
        return text ? FromJson<T>(*text) : T();
    }
    // Fills what the text names. False where there is none.
    template <typename T>
    static bool Get(std::string_view key, T &record) {
        const std::optional<std::string> text = GetText(key);
        if (text)
            Populate(*text, record);
        return text.has_value();
    }
};

class ISdkPrefs {
public:
    virtual ~ISdkPrefs() = default;
    virtual void Save() = 0;
};

// The half of AbstractPrefs that is the same for all records.
class PrefsRecord : public ISdkPrefs {
public:
    // The defaults, overlaid by the key's text. A broken text is reported, and the defaults hold.
    virtual void Load();
    void Reload() { Load(); }
    // Validates, stores and loads again. Both events are raised whatever fails, and also by a save within a save, which
    // does nothing else.
    void Save() override;
    SharedSignal<PrefsRecord> PreSave;
    SharedSignal<PrefsRecord> PostSave;

    // Whether any field has a ResourceAttribute.
    bool HasResources() const;

protected:
    explicit PrefsRecord(std::string_view prefsKey) : prefsKey(prefsKey) {}

    virtual void SetDefaults() = 0;
    // May correct values. False keeps them from being stored.
    virtual bool Validate() { return true; }
    // Only tools store anything.
    virtual void DoSave() {}

private:
    virtual Place Fields() = 0;

    std::string_view prefsKey;
    bool inSave = false;
    std::optional<std::string> reportedText;
};

// What the makers of a game decide for a client library, as a described record. The defaults are the values that its
// members start with:
//
//     class AuthPrefs : public AbstractPrefs<AuthPrefs> {
//     public:
//         static constexpr std::string_view PrefsKey = "auth";
//         static void Describe(TypeDescription<AuthPrefs> type);
//         int32_t maxAttempts = 5;
//     };
template <typename Record>
class AbstractPrefs : public PrefsRecord {
public:
    // The one record that everybody reads, loaded at its first use.
    static Record &Instance() { return instance.Get(); }
    // A further one, loaded.
    static std::unique_ptr<Record> Create() {
        auto record = std::make_unique<Record>();
        record->Reload();
        return record;
    }

    AbstractPrefs() : PrefsRecord(Record::PrefsKey) {}

protected:
    void SetDefaults() override {
        const Record fresh;
        CopyContext context;
        FieldType::Of<Record>().Copy(static_cast<Record *>(this), &fresh, context);
    }

private:
    Place Fields() final { return {static_cast<Record *>(this), &FieldType::Of<Record>()}; }

    static inline constinit ProcessWide<Record> instance{&Create};
};

}
