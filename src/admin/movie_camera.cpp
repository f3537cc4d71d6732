#include "admin/movie_camera.h"

namespace game {

void MovieCamera::ToggleMovieCamera(bool) { Unbuilt("MovieCamera::ToggleMovieCamera"); }

void MovieCamera::ToggleCanvas(bool) { Unbuilt("MovieCamera::ToggleCanvas"); }

}
