#pragma once

#include "Game/Map/FtueLevelPipConfig.h"
#include "Game/Map/Island/MapProgression.h"

#include "Engine/UI/Views/View.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The mark at a level's button that says what is new there.
class BaseFtueLevelPip : public Norvex::View, public IMapProgressView {
public:
    // Shows what FtueLevelPipConfig says of the level. If it says nothing, nothing changes.
    void Initialize(int32_t levelNumber, Norvex::IComponentHolder &model) override;
    void PlayProgressionEffects() override {}
    virtual void Reset();

    static void Describe(TypeDescription<BaseFtueLevelPip> type);

protected:
    virtual void SetTypeText() {}
    virtual void SetPipImage() {}

    Ref<Label> titleText;
    Ref<Label> descriptionText;
    Ref<Label> typeText;
    Ref<Image> pipImage;

    FtueLevelPipConfig::FtuePipData ftuePipData;
};

}
