#pragma once

// Classes of the presentation that the board's rules name, but never use.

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
