#pragma once

namespace Tarrowby {

// The backend keeps whatever state has got furthest. Whoever takes the player back says so, or it may be undone.
void InsistOnState();

}
