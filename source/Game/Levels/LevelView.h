#pragma once

#include "MatchGame/Presentation/Views/BoardMask.h"

#include "Engine/UI/Views/View.h"
#include "Hostside/Drawing/SortingLayers.h"

namespace Tarrowby {

class CameraToBoundsFitter;

// Holds the level manager's current board, and fits the camera to it. The rest of the screen is the LevelCanvasView.
class LevelView final : public Norvex::View {
public:
    // What the camera has to show: all that is drawn below the root, a given size, or as many units as the board has
    // cells.
    enum class BoundSource : int32_t { Renderer, fixedBoardSize, boardController };

    Ref<Transform> floatUpTextParent;
    Transform *BoardParent() const { return boardParent.Get(); }
    // Particle effects adapt their gravity to the scale of this object.
    Transform *UiTransformer() const { return uiTransformer.Get(); }

    // In world coordinates.
    Bounds CalculateBounds() const;
    void StartFitCameraToBounds();
    void StopFitCameraToBounds();

    static void Describe(TypeDescription<LevelView> type);

protected:
    void OnCreated() override;
    void OnStart() override;
    void OnDestroyed() override;

private:
    static CameraToBoundsFitter *Fitter();
    Routine FitCameraToBounds();
    void MaskTiles(MatchGame::BoardController &board);
    // The size of the board. If its width or height is 0, CalculateBounds adds the bounds of the renderers.
    Vector3 SourceSize() const;

    Ref<Transform> boundRoot;
    BoundSource boundSource = BoundSource::Renderer;
    // True for boards of MatchGame, false for those of the second engine.
    bool legacyBoardController = false;
    Vector3 boardSize;
    Vector3 boundCenterOffset;
    Vector3 boundSizeOffset;
    Vector3 minBoundSize;
    bool use2dBounds = true;

    Ref<Transform> boardParent;
    Ref<Transform> uiTransformer;
    // If true, the mask in the shape of the tiles acts only between these two layers.
    bool customRangeIsActive = false;
    SortingLayerNumber frontMaskSortingLayer;
    SortingLayerNumber backMaskSortingLayer;

    Ref<MatchGame::BoardController> boardController;
    std::optional<MatchGame::BoardViewMask> tileMask;
    Routine fitCameraToBoundsRoutine;
};

}
