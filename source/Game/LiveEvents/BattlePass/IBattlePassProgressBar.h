#pragma once

namespace Tarrowby {

class IBattlePassMainQuestModel;

// A component that shows how far the pass has come in its present tier.
class IBattlePassProgressBar {
public:
    virtual ~IBattlePassProgressBar() = default;
    virtual void Setup(IBattlePassMainQuestModel &model) = 0;
};

}
