// Icons that are pictures, sharp at every scale.
#pragma once

#include <QIcon>

#include "platform/picture.h"

namespace korvelt {

QIcon pictureIcon(const Picture& picture);

}  // namespace korvelt
