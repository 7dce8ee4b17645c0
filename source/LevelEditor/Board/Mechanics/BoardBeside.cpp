/*
 * Keeps the references of a board to the entries of a configuration intact while that
 * configuration is edited. FindBoard comes first and records the present order, RenumberBoard
 * follows each change and compares it with the order recorded last, and SaveBoard makes the result
 * the new starting point.
 */
#include "LevelEditor/Board/Mechanics/BoardBeside.h"

#include "Foundation/Format.h"
#include "LevelEditor/Configuration/PexlarConfig.h"

#include <algorithm>

namespace LevelEditor {

NumberedLists::Definitions BoardBeside::Definitions() const {
    return board ? board->definitions : NumberedLists::Definitions{config};
}

void BoardBeside::FindBoard(DataAsset &edited) {
    config = &edited;
    board = nullptr;
    for (const Ref<DataAsset> &part : NumberedLists::PartsBeside(edited)) {
        if (auto *const state = dynamic_cast<MatchGame::BoardStateDefinition *>(part.Get()))
            board = state;
    }
    // The two copies part ways later: lists follows each change, while saved stays as it is until
    // a save succeeds.
    saved = lists = entries.Find(Definitions());
    hasChanged = false;
}

void BoardBeside::RenumberBoard() {
    if (SaveWithBoard)
        return;
    const NumberedLists::Orders before = std::exchange(lists, entries.Find(Definitions()));
    if (before == lists)
        return;
    if (!board)
        return TellIfMoved();
    // Stays true from an earlier change even if this one renumbers nothing, until SaveBoard
    // succeeds.
    hasChanged |= entries.RenumberBeside(*config, before, lists);
}

void BoardBeside::TellIfMoved() const {
    for (size_t i = 0; i < lists.size(); i++) {
        const std::vector<int32_t> &former = saved[i].numbers, &now = lists[i].numbers;
        // Warns unless the former numbers are still the beginning of the new ones: 1, 2, 3 may
        // become 1, 2, 3, 4, but 1, 3 or 2, 1, 3 brings the warning.
        if (std::ranges::mismatch(former, now).in1 != former.end())
            PexlarConfig::Instance()->ShowNotifyAutohide(
                Format("Blocks of all levels with {0} refer to its entries by place: they get others now. New ones "
                       "belong at the end",
                       config->Name()),
                8, Norvex::NotifySequence::None, Norvex::InfoType::Warning);
    }
}

bool BoardBeside::SaveBoard(const std::function<bool()> &write) {
    const bool isSaved = write();
    // After a failed write everything is kept, so that saving can be tried again.
    if (isSaved) {
        entries.ForgetGone();
        saved = lists;
        hasChanged = false;
    }
    return isSaved;
}

}
