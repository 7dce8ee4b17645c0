#pragma once

#include "Game/Teams/Settings/ProfanityCheckAction.h"

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class ClubsBindable;

// The base of the panels where a player writes a team's name, description and daily message. Others will read these, so
// they are checked one after another before anything is sent.
class ClubTextsForm : public Norvex::AbstractBindableComponent {
public:
    // Starts the check of the text. Callbacks that the check still has from an earlier call aren't added twice.
    static void CheckTeamProfanityFilter(ProfanityCheckAction &check, const std::string &text, const Action &completed,
                                         const Delegate<void(const std::exception_ptr &)> &failed);

    static void Describe(TypeDescription<ClubTextsForm> type);

protected:
    enum Text : size_t { NameText, DescriptionText, DailyMessageText, TextCount };

    void OnCreated() override;
    ClubsBindable &Hub() const { return *clubsBindable; }

    // Connects the ClubTextAction widgets on this object with the form's text fields and counters.
    void TakeSettingsWidgets();
    void ShowCount(Text text, std::string_view shown);
    // Locks the text fields while the texts are checked and sent, and unlocks them afterwards.
    void SetReadOnly(bool is);
    static int32_t Maximum(Text text);
    const std::string &Written(Text text) const;

    void CheckTexts();
    void StopChecks();
    // Whether the name is blank, or begins with a character that the font lacks, so that nobody could find or read it.
    bool IsImpossibleName(const std::string &name) const;

    // Whether the text has to be checked. Empty ones never are.
    virtual bool IsInQuestion(Text) const { return true; }
    virtual void OnTextsAccepted() = 0;
    virtual void OnTextRefused(Text text) = 0;
    virtual void OnCheckFailed(Text text) = 0;

    std::array<Ref<TextField>, TextCount> inputs;
    std::array<Ref<Label>, TextCount> counters;
    std::array<std::string, TextCount> invalidKeys{"clubs_name_invalid", "clubs_desc_invalid", "clubs_motto_invalid"};
    Ref<ClubsBindable> clubsBindable;

private:
    void CheckFrom(size_t text);
    void OnCheckCompleted();
    void OnCheckFailure(const std::exception_ptr &);
    ProfanityCheckAction *CheckOf(size_t text) const;

    Text checkedText{};
};

}
