#pragma once

// The board's rules name what shows them, and never touch it.

namespace Norvex {
class AnimatorViewParameter;
class TweenDefinition;
class VibrationDefinition;
class View;
}

namespace MatchGame {
class BlockView;
class BoardView;
class HandlerDefinition;
class TileBorderBuilder;
}
