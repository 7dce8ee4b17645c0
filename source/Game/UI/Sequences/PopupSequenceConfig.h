#pragma once

#include "Game/UI/Sequences/SequencedPopup.h"

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// How often the app was started today, and how many levels (rounds) were loaded since the last start. Popups in
// sequences can be limited to some sessions and rounds.
struct SessionAndRound {
    // Returns the current session and round, or the day's first session if no service counts sessions.
    static SessionAndRound Now();

    int32_t session = 1;
    int32_t round = 0;
};

// Replaces all SequencedPopupSettings of a popup in a sequence, but not its type. Settings that the live configuration
// doesn't name get their defaults.
struct SequencedPopupOverride final : SequencedPopup {
    void FromObject(const Value &value);
    // Does nothing, since an override isn't itself overridden.
    void OverrideWith(const SequencedPopupSettings &) override {}
};

struct PopupSequenceOverride {
    struct Window {
        bool operator==(const Window &) const = default;

        int32_t minSession = 0, maxSession = 0, minRound = 0, maxRound = 0;
    };

    void FromObject(const Value &value);
    // Returns the limit of the first entry of LimitCountPerSessionRound that covers the current session and round, or
    // else LimitCount.
    int32_t GetLimitCount() const;
    // Parses a window: "2-3_0-5" is sessions 2 to 3 and rounds 0 to 5; "2_" is everything from session 2 on. All four
    // numbers are 0 for a key of another form.
    static Window MinMaxSessionRound(std::string_view key);

    Norvex::ConfigMap<SequencedPopupOverride> Popups;
    Norvex::ConfigMap<int32_t> LimitCountPerSessionRound;
    bool LimitPerExecution = false;
    int32_t LimitCount = 0;
    // Whether the limit also holds for popups that ignore it by default. Their entries in Popups can still exempt them.
    bool EnforcesLimitCount = false;
};

// The live configuration's changes to the popup sequences, by override key.
class PopupSequenceConfig final : public Norvex::AbstractConfigRoot {
public:
    // Null if the configuration doesn't change this sequence.
    const PopupSequenceOverride *TryGet(std::string_view key) const;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<PopupSequenceConfig> type);

private:
    std::map<std::string, PopupSequenceOverride, std::less<>> sequences;
};

}
