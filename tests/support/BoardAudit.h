#pragma once
#include "board/grid/BoardAudit.h"
