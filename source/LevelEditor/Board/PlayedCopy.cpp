/*
 * Reads the edited file's text into a draft of its own and picks the board from it. The
 * constructor throws unless it finds one, so Board() needs no check.
 */
#include "LevelEditor/Board/PlayedCopy.h"

#include "LevelEditor/Files/AssetStore.h"

namespace LevelEditor {

using namespace MatchGame;

PlayedCopy::PlayedCopy(const EditedFile &file)
    : draft(AssetStore::Current().Loader(), ContentIndex::IdentifierOf(*AssetStore::Below(file.Path())), file.Text()) {
    if (!draft.Problems().empty())
        throw ArgumentError(draft.Problems().front());
    // The last part is either a level, which names its active board, or a board itself.
    main = draft.Parts().back().asset;
    const AbstractLevelDefinition *const level = Level();
    board = level ? level->ActiveBoardState() : Ref(dynamic_cast<BoardStateDefinition *>(main.Get()));
    if (!board)
        throw ArgumentError("There is no board");
}

const AbstractLevelDefinition *PlayedCopy::Level() const {
    return dynamic_cast<const AbstractLevelDefinition *>(main.Get());
}

}
