#pragma once

#include "Foundation/Types.h"
#include "GameServices/state/SyncOp.h"

namespace gs::quest {

// Replaces all quest records in the player's state by a copy of the parameters. Used only in the first state protocol.
class UpdateQuestsOp final : public state::SyncOp {
public:
    static constexpr std::string_view Name = "UpdateQuestsOp";

    void Execute(const Dictionary &state, const Dictionary &params, state::SyncOpServices &services) override;
    static void Describe(TypeDescription<UpdateQuestsOp> type);
};

}
