#include "SecondEngine/Matching/MatchCombo.h"

#include "Foundation/Describe.h"

namespace PuzzleGame {

void MatchCombo::Describe(TypeDescription<MatchCombo> type) {
    type.Base<DataAsset>()
        .Fields<&MatchCombo::block0, &MatchCombo::block1, &MatchCombo::orderMatters, &MatchCombo::hasPrimary>();
}
DESCRIBED_TYPE(MatchCombo, "PuzzleGame.MatchCombo")

bool MatchCombo::IsCombo(const Block &first, const Block &second) const {
    return (first.Definition() == block0 && second.Definition() == block1) ||
           (second.Definition() == block0 && first.Definition() == block1);
}

}
