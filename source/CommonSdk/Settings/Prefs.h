#pragma once

#include "CommonSdk/Utils/JsonExtensions.h"
#include "CommonSdk/Utils/SharedSignal.h"
#include "Foundation/ProcessState.h"

#include <memory>

namespace Kelvane::CommonSdk {

// Marks a field of a preference record that goes into the game's content. The other fields are only for tools.
struct ResourceAttribute {};

// Finds the text of a preference record by its key: in the game, the file content/kv-settings/KEY.json. The game never
// writes these files.
class KelvanePrefs {
public:
    static constexpr std::string_view ResourceFolder = "kv-settings";
    // The files and the folder in which tools store preferences, relative to their project.
    static constexpr std::string_view PrefPath = "ProjectSettings/KelvaneSdkConfiguration.json";
    static constexpr std::string_view LegacyPrefPath = "Assets/Plugins/Kelvane/.prefs.json";
    static constexpr std::string_view ResourcesPrefPath = "Assets/Plugins/Kelvane/Resources/kv-settings";

    // Returns whether a field is written: of a preference record, only fields with a ResourceAttribute; of the objects
    // within it, all fields.
    static bool ResourceContractResolver(const Field &field);
    // The JSON settings to write a preference record without the fields that only tools need.
    static constexpr JsonSettings SerializerSettings{true, true, &ResourceContractResolver};

    // Reads all records from one document, as tools store them. From then on keys are paths in the document:
    // "auth.facebook".
    static void UseDocument(const Dictionary &document);
    // Returns a top-level entry of the document from UseDocument; nullopt without a document or entry.
    static std::optional<Value> GetEntry(std::string_view key);

    static std::optional<std::string> GetText(std::string_view key);
    // Reads the key's text as a T. Returns T() if there is no text, and throws a FormatError if the text doesn't fit.
    template <typename T>
    static T Get(std::string_view key) {
        const std::optional<std::string> text = GetText(key);
        return text ? FromJson<T>(*text) : T();
    }
    // Reads the key's text into the record. Fields that the text doesn't name keep their values. Returns false if there
    // is no text.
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

// The base class of AbstractPrefs, with the code that doesn't depend on the type of record.
class PrefsRecord : public ISdkPrefs {
public:
    // Resets the record to the defaults, then applies the key's text. A broken text is reported, and the defaults stay.
    virtual void Load();
    void Reload() { Load(); }
    // Validates, stores and reloads the record. Both events are always raised, even after failures. If Save is called
    // during a Save, it only raises the events.
    void Save() override;
    SharedSignal<PrefsRecord> PreSave;
    SharedSignal<PrefsRecord> PostSave;

    // Whether any field has a ResourceAttribute.
    bool HasResources() const;

protected:
    explicit PrefsRecord(std::string_view prefsKey) : prefsKey(prefsKey) {}

    virtual void SetDefaults() = 0;
    // May correct values. Return false to keep the record from being stored.
    virtual bool Validate() { return true; }
    // Does nothing in the game; tools override it.
    virtual void DoSave() {}

private:
    virtual Place Fields() = 0;

    std::string_view prefsKey;
    bool inSave = false;
    std::optional<std::string> reportedText;
};

// The options of a client library that the makers of a game choose, as a described record. The defaults are the initial
// values of its members:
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
    // The shared record, loaded at its first use.
    static Record &Instance() { return instance.Get(); }
    // Makes and loads a record of the caller's own; Instance() returns the shared one.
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
