#pragma once

#include "Foundation/Types.h"
#include "GameServices/state/SyncOp.h"

namespace gs::quest {

// How quest records are written in the first protocol: the state's "quests" becomes a copy of the parameters.
class UpdateQuestsOp final : public state::SyncOp {
public:
    static constexpr std::string_view Name = "UpdateQuestsOp";

    void Execute(const Dictionary &state, const Dictionary &params, state::SyncOpServices &services) override;
    static void Describe(TypeDescription<UpdateQuestsOp> type);
};

}
