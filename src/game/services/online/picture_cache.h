#pragma once

#include "platform/graphics/texture.h"
#include "platform/scene/coroutine.h"

// Reads a PNG or JPEG from `cacheFile`, or else downloads it and stores it there. `onPicture` runs in a later frame,
// and not at all after a failure, which stores nothing. Stopping the coroutine cancels the download.
Coroutine LoadPicture(std::string url, std::string cacheFile,
                      std::function<void(std::shared_ptr<const Texture>)> onPicture);
