# The sticker bag on the canvas, which knows no depth.
shader "Vantor/UI/StickerBag"
like Shaders/Basic/StickerBag
depthtest always
