/*
 * Prints two debug pages about popup sequences. The first shows the live configuration's raw
 * overrides, then the debug string of each sequencer asset in its list. The second shows what runs
 * have left in the session data: PopupSequencer writes the session and round when it searches its
 * queue, and a sequence's popup list when a run finishes. Without that storage the second page
 * prints nothing.
 */
#include "Game/Player/SessionDataStorage.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"
#include "Game/UI/Sequences/ScriptablePopupSequencer.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/Json.h"

namespace Tarrowby {

// Shows which popups may open by themselves, and when. The sequences are listed in content/debug/PopupSequencers.json.
class PopupSequencerWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<PopupSequencerWidget> type) {
        type.Base<AbstractDebugMenuWidget>().Fields<&PopupSequencerWidget::popupSequencers>();
    }

private:
    std::vector<Ref<ScriptablePopupSequencer>> popupSequencers;
};
DESCRIBED_TYPE(PopupSequencerWidget, "Tarrowby.PopupSequencerWidget")

void PopupSequencerWidget::BindOrGenerateUI(DebugForm &page) {
    page.Title("Popup Sequencer Config Overrides");
    const auto *const config = FindFeature<Norvex::ConfigService>();
    // Reads the raw value under the same key that PopupSequenceConfig names as its root, so the
    // page shows the overrides as they were before parsing. A missing service, configuration or
    // key leads to null, which prints as {}.
    const Value *const overrides =
        config && config->CurrentConfig() ? config->CurrentConfig().Find("popupSequences") : nullptr;
    page.Text(overrides ? Json::Stringify(*overrides, true) : "{}");
    page.Title("Popup Sequencers");
    std::string sequences;
    for (const Ref<ScriptablePopupSequencer> &sequencer : popupSequencers)
        if (sequencer)
            sequences += sequencer->GetDebugString() + "\n========================================================\n";
    if (!sequences.empty())
        page.Text(sequences);
}

// Shows which popups the sequences have shown or blocked in this session.
MENU_TOOL(SequencedPopupsWidget, "UI/SequencedPopups") {
    const auto *const session = FindFeature<ISessionDataStorage>();
    if (!session)
        return;
    // These numbers may be newer than the lists below, which a run stores only on reaching its
    // end. Before the first search both are 0.
    page.Text(Format("The following popups were sequenced for session {0} and round {1}",
                     session->Get<int32_t>(PopupSequencer::TRACKED_SESSION, 0),
                     session->Get<int32_t>(PopupSequencer::TRACKED_ROUND, 0)));
    const Value *const tracked = session->Values().Find(PopupSequencer::TRACKED_POPUPS);
    const auto *const sequences = tracked ? tracked->Unbox<TrackedPopupsPerSequence>() : nullptr;
    // Both branches give a temporary map, so this walks a copy that lives until the loop ends, and
    // a missing record simply means no passes.
    for (const auto &[sequence, popups] : sequences ? *sequences : TrackedPopupsPerSequence()) {
        page.Text("\nSequence: " + sequence);
        if (popups.empty())
            page.Text("no shown or blocked popups");
        for (const TrackedSequencedPopup &popup : popups) {
            page.Text(popup.Id + ": " + (popup.Blocked ? "Blocked" : "Shown"),
                      {.color = popup.Blocked ? DebugColor("red") : DebugColor()});
            page.Text(Format("Priority: {0} Session: {1}-{2} Round: {3}-{4}", popup.Priority, popup.MinSession,
                             popup.MaxSession, popup.MinRound, popup.MaxRound));
            page.Text(Format("Ignores Limit: {0} IgnoredByLimit: {1}", popup.IgnoresLimit, popup.IgnoredByLimit));
        }
    }
}

}
