sprite Sprite Assets/Currency/xp
