#pragma once

// The engine headers that nearly every file needs; precompiled.

#include "platform/base/log.h"
#include "platform/base/math.h"
#include "platform/collision/contacts.h"
#include "platform/io/record.h"
#include "platform/scene/scene.h"
#include "platform/scene/tween.h"

namespace engine {

class Animator;
class Layout;
class Sprite;
class Text;
class Visual;

}   // namespace engine
