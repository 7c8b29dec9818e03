#include "widget/NotOpenYet.h"

#include "widget/Toast.h"

void notOpenYet() {
  toast("该功能暂未开放，敬请期待！");
}
