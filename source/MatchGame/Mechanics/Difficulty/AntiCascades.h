#pragma once

#include "MatchGame/Mechanics/Matching/MatchMaker.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct AntiCascadesSettings : MechanicSettings, MatchRules {
    // How many cascades a move must have before new blocks are recoloured.
    int32_t maxCascades = 0;
    static void Describe(TypeDescription<AntiCascadesSettings> type);
};

// Ends long chains of matches: new blocks that would match at once get another colour. The server's difficulty can make
// this happen earlier, at random.
class AntiCascades final : public MechanicOf<AntiCascadesSettings, ChosenShapes> {
public:
    explicit AntiCascades(const Settings &settings) : MechanicOf(settings), matchMaker(Depth()) {}

    void Initialize() override { state.shapes = &settings.SelectShapes(Board()); }
    bool Apply(Queue &queue) override;

private:
    bool IsHindered() const;

    MatchMaker matchMaker;
};

}
