#pragma once

#include "Game/UI/Sequences/SequencedPopup.h"

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// Where the player stands for the windows of sequences.
struct SessionAndRound {
    // While nobody counts, it is the day's first start.
    static SessionAndRound Now();

    int32_t session = 1;
    int32_t round = 0;
};

// It takes the place of all of a candidate's settings: those that it doesn't name are as in a new one. The
// candidate keeps its own type.
struct SequencedPopupOverride final : SequencedPopup {
    void FromObject(const Value &value);
    // Only the configuration changes it.
    void OverrideWith(const SequencedPopupSettings &) override {}
};

struct PopupSequenceOverride {
    struct Window {
        bool operator==(const Window &) const = default;

        int32_t minSession = 0, maxSession = 0, minRound = 0, maxRound = 0;
    };

    void FromObject(const Value &value);
    // That of the first window that the player is in, else the plain one.
    int32_t GetLimitCount() const;
    // "2-3_0-5" are sessions 2 to 3 and rounds 0 to 5; "2_" is everything from session 2 on. All four are 0 for a key
    // of another form.
    static Window MinMaxSessionRound(std::string_view key);

    Norvex::ConfigMap<SequencedPopupOverride> Popups;
    Norvex::ConfigMap<int32_t> LimitCountPerSessionRound;
    bool LimitPerExecution = false;
    int32_t LimitCount = 0;
    // No candidate ignores the limit unless its override says so.
    bool EnforcesLimitCount = false;
};

// What the live configuration changes about the sequences, by their override keys.
class PopupSequenceConfig final : public Norvex::AbstractConfigRoot {
public:
    // None where it changes nothing.
    const PopupSequenceOverride *TryGet(std::string_view key) const;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<PopupSequenceConfig> type);

private:
    std::map<std::string, PopupSequenceOverride, std::less<>> sequences;
};

}
