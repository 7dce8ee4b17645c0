#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Tarrowby {

// The world of levels that the map shows. It has numbered pages, of which one is visible at a time.
class IWorld {
public:
    virtual ~IWorld() = default;

    // The number of the visible page. On the main map, each page is an episode.
    virtual int32_t Id() const = 0;
    virtual void SetId(int32_t value) = 0;
    // A WorldType.
    virtual int32_t Type() const = 0;
    // The title that the map shows, in the player's language. On the main map it is the name of the visible episode.
    virtual std::string DisplayName() const = 0;

    virtual Routine Load(int32_t page) = 0;
    // Plays what has happened since the map was last shown, such as a won level.
    virtual Routine EnterFlow() = 0;
};

// A world in the scene. It binds the components below it.
class AbstractWorld : public Norvex::AbstractComponentBinder,
                      public Norvex::IComponentBinderOf<Norvex::IBindableCanvasComponent>,
                      public IWorld {
public:
    static void Describe(TypeDescription<AbstractWorld> type);
};

}
